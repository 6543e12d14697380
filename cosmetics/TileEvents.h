#pragma once

#include "state/Commands.h"

namespace game {

// Events in which the player collects tile styles. For each run the player has a set of six tiles and a reward, both
// chosen from missing tiles, and some flags.

struct TileEvent {
    int Etid = 0;
    const CollectionEventComponent* Content = nullptr;
    Time StartTimeUtc, EndTimeUtc;
    /// Returns the id of this run. A yearly event gets a new id each year.
    std::int32_t StateId() const;
};

/// Returns all events of the content, in its order.
std::vector<TileEvent> LoadTileEvents(const LivePlayer& player, Time now);
/// Whether a collection can run: there must be something left to collect.
bool CanRunTileCollectionEvent(const LivePlayer& player, const std::vector<TileEvent>& events);
const TileEvent* FindActiveEvent(const std::vector<TileEvent>& events, Time now);

/// Whether the tile belongs to a collection that is not over yet: until then it is neither sold nor given away. A
/// yearly event is over between two runs.
bool IsTileToBeCollected(const LivePlayer& player, int tileEtid, Time now);

/// Returns the stored state of an event. If none is stored yet, each call computes the same one as long as the player
/// gets no new tiles.
CollectionEventState GetEventState(const LivePlayer& player, const std::vector<TileEvent>& events,
                                   const TileEvent& event);
int GetEventFlag(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                 const std::string& flag, int defaultValue = -1);
/// Returns the price of a tile. In the set of an event it depends on the tile's position; every other tile has its own
/// price.
int GetTileCost(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent* event, int tileEtid,
                Time now);
int GetCurrencyEtid(const CollectionEventComponent& event, const LivePlayer& player, Time now);
bool IsCollectionEventGacha(const LivePlayer& player, const TileEvent& event, Time now);
/// Whether the player can now afford a missing tile that was too expensive when the player last looked at the event.
bool ShouldBadgeEventPurchase(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                              Time now);

/// Returns the tiles and rewards of all events in which the player has a set, except for the run with this id.
std::vector<int> GetTilesOfEvents(const LivePlayer& player, const std::vector<TileEvent>& events,
                                  std::optional<std::int32_t> except = {});

PlayerCommand CreateSetCollectionEventStateCommand(int eventEtid, CollectionEventState state);
PlayerCommand CreateSetCollectionEventFlagCommand(int eventEtid, std::string flag, int value);
void AddTileEventCommands(CommandTable& commands);

} // namespace game
