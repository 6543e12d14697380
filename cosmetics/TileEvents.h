#pragma once

#include "state/Commands.h"

namespace game {

// Events in which the player collects tile styles. For each run he has a set of six and a reward of his own, picked
// from what he lacks, and a few flags.

struct TileEvent {
    int Etid = 0;
    const CollectionEventComponent* Content = nullptr;
    Time StartTimeUtc, EndTimeUtc;
    /// Names this run: one that comes back each year has another each time.
    std::int32_t StateId() const;
};

/// All that the content has, in its order.
std::vector<TileEvent> LoadTileEvents(const LivePlayer& player, Time now);
/// Whether a collection can run: there must be something left to collect.
bool CanRunTileCollectionEvent(const LivePlayer& player, const std::vector<TileEvent>& events);
const TileEvent* FindActiveEvent(const std::vector<TileEvent>& events, Time now);

/// Tiles of a collection are neither sold nor given away before it is over. One that comes each year is over between
/// two runs.
bool IsTileToBeCollected(const LivePlayer& player, int tileEtid, Time now);

/// As it is stored, or as it will be: the same at each call while the player gets no new tiles.
CollectionEventState GetEventState(const LivePlayer& player, const std::vector<TileEvent>& events,
                                   const TileEvent& event);
int GetEventFlag(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                 const std::string& flag, int defaultValue = -1);
/// The event prices its tiles by their place in the player's set; every other tile has its own price.
int GetTileCost(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent* event, int tileEtid,
                Time now);
int GetCurrencyEtid(const CollectionEventComponent& event, const LivePlayer& player, Time now);
bool IsCollectionEventGacha(const LivePlayer& player, const TileEvent& event, Time now);
/// A tile has come within reach since the player last looked.
bool ShouldBadgeEventPurchase(const LivePlayer& player, const std::vector<TileEvent>& events, const TileEvent& event,
                              Time now);

/// The tiles and rewards of the events that the player has met, the one with this state left out.
std::vector<int> GetTilesOfEvents(const LivePlayer& player, const std::vector<TileEvent>& events,
                                  std::optional<std::int32_t> except = {});

PlayerCommand CreateSetCollectionEventStateCommand(int eventEtid, CollectionEventState state);
PlayerCommand CreateSetCollectionEventFlagCommand(int eventEtid, std::string flag, int value);
void AddTileEventCommands(CommandTable& commands);

} // namespace game
