#pragma once

#include "state/Commands.h"

namespace game {

// The player uncovers pictures of faraway places, square by square for stamps, and then chooses the next place.

/// Returns the mode's costs and rewards; null if the content has none.
const TravelWorldComponent* TravelWorldTuning(const LivePlayer& player);
const TravelWorldLocationComponent* TravelLocation(const LivePlayer& player, int etid);
/// Returns all places in the order of the content.
std::vector<int> TravelLocations(const LivePlayer& player);
/// Returns the uncovered places in the order in which the player chose them.
std::vector<int> SeenTravelLocations(const LivePlayer& player);
/// Returns the place that is being uncovered, or null.
const TravelWorldLocationState* FindOpenTravelLocation(const Player& player);
bool HasSeenAllPlaces(const LivePlayer& player);
int TravelStamps(const LivePlayer& player, Time now);

/// The places to choose from next: new ones, and those of earlier offers only if there are no others. Empty while an
/// offer or a place is open, or if no places are left.
struct TravelOffer {
    std::vector<int> etids;
    bool repeatsOld = false;
};
TravelOffer NextTravelOffer(const LivePlayer& player, const std::function<int(int below)>& roll);

PlayerCommand CreateTravelWorldRvCommand(int currencyEtid, int amount);
PlayerCommand CreateTravelWorldOfferCommand(const TravelOffer& offer);
PlayerCommand CreateTravelWorldSelectCommand(int locationEtid);
/// Pays for a square and opens it. The last square also brings the place's rewards.
PlayerCommand CreateTravelWorldUnlockPieceCommand(int pieceIndex);
/// Restarts the timer after which progress towards stamps expires, or resets that progress. Only an experiment uses it.
PlayerCommand CreateTravelWorldTimerCommand(bool resetTimer, bool resetAchievement);
void AddTravelWorldCommands(CommandTable& commands);

} // namespace game
