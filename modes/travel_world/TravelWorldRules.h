#pragma once

#include "state/Commands.h"

namespace game {

// The player uncovers pictures of faraway places. Each square of a picture costs stamps. When a picture is complete,
// the player chooses the next place.

/// Returns the mode's costs and rewards; null if the content has none.
const TravelWorldComponent* TravelWorldTuning(const LivePlayer& player);
const TravelWorldLocationComponent* TravelLocation(const LivePlayer& player, int etid);
/// Returns all places in the order of the content.
std::vector<int> TravelLocations(const LivePlayer& player);
/// Returns the completely uncovered places, in the order in which the player chose them.
std::vector<int> CompletedTravelLocations(const LivePlayer& player);
/// Returns the place that the player is uncovering; null if there is none.
const TravelWorldLocationState* FindOpenTravelLocation(const Player& player);
bool HasSeenAllPlaces(const LivePlayer& player);
int TravelStamps(const LivePlayer& player, Time now);

/// The places that the player may choose to uncover next. The list is empty if there is nothing to choose now.
struct TravelOffer {
    std::vector<int> etids;
    bool repeatsEarlierPlaces = false;
};
TravelOffer NextTravelOffer(const LivePlayer& player, const std::function<int(int limit)>& roll);

PlayerCommand CreateTravelWorldRvCommand(int currencyEtid, int amount);
PlayerCommand CreateTravelWorldOfferCommand(const TravelOffer& offer);
PlayerCommand CreateTravelWorldSelectCommand(int locationEtid);
/// Uncovers a square and charges its price in stamps. The last square also grants the place's rewards.
PlayerCommand CreateTravelWorldUnlockPieceCommand(int pieceIndex);
/// Creates a command for the experiment in which progress towards stamps expires. `resetTimer` restarts the timer,
/// `resetAchievement` deletes the progress.
PlayerCommand CreateTravelWorldTimerCommand(bool resetTimer, bool resetAchievement);
void AddTravelWorldCommands(CommandTable& commands);

} // namespace game
