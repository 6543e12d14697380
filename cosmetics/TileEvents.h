#pragma once

#include "state/Commands.h"

namespace game {

// Events in which the player collects tile styles. In each run of an event, the player gets a set of six tiles to
// collect, and another tile as the reward for the complete set. The game chooses only tiles that the player does not
// own yet.

struct TileEvent {
    int Etid = 0;
    const CollectionEventComponent* Content = nullptr;
    Time StartTimeUtc, EndTimeUtc;
    /// Returns the id of the current run. A yearly event has a new id each year.
    std::int32_t StateId() const;
};

/// Returns all collection events that have a start date, in the order of the content.
std::vector<TileEvent> LoadTileEvents(const LivePlayer& player, Time now);
/// Whether a collection event can begin. It needs enough tiles that the player does not own yet.
bool CanRunTileCollectionEvent(const LivePlayer& player, const std::vector<TileEvent>& events);
const TileEvent* FindActiveEvent(const std::vector<TileEvent>& events, Time now);

/// Whether the tile is now reserved for a collection event. Tiles are not reserved after the end of their event, nor
/// between its runs.
bool IsTileToBeCollected(const LivePlayer& player, int tileEtid, Time now);

/// Returns the player's state in an event. If no state is stored yet, computes it. The result is the same for each
/// call, as long as the player does not receive new tiles.
CollectionEventState GetEventState(const LivePlayer& player, const std::vector<TileEvent>& events,
                                   const TileEvent& event);
int GetEventFlag(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                 const std::string& flag, int defaultValue = -1);
/// Returns the price that `event` sets for the tile. If it sets none, returns the tile's own price.
int GetTileCost(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent* event, int tileEtid,
                Time now);
int GetCurrencyEtid(const CollectionEventComponent& event, const LivePlayer& player, Time now);
bool IsCollectionEventGacha(const LivePlayer& player, const TileEvent& event, Time now);
/// Whether to show a badge on the event, because the player can now afford a missing tile that was too expensive when
/// the player last visited the event.
bool ShouldBadgeEventPurchase(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                              Time now);

/// Returns the tiles and reward tiles of all events that are stored in the player's record. Leaves out the run
/// `excludedRunId`.
std::vector<int> GetTilesOfEvents(const LivePlayer& player, const std::vector<TileEvent>& events,
                                  std::optional<std::int32_t> excludedRunId = {});

PlayerCommand CreateSetCollectionEventStateCommand(int eventEtid, CollectionEventState state);
PlayerCommand CreateSetCollectionEventFlagCommand(int eventEtid, std::string flag, int value);
void AddTileEventCommands(CommandTable& commands);

} // namespace game
