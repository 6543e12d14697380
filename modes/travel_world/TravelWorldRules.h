#pragma once

#include "state/Commands.h"

namespace game {

// The player uncovers the pictures of far places, a square for a few stamps, and chooses where to go next.

/// What it costs and pays. None without the feature's record.
const TravelWorldComponent* TravelWorldTuning(const LivePlayer& player);
const TravelWorldLocationComponent* TravelLocation(const LivePlayer& player, int etid);
/// All places, in the order of the content.
std::vector<int> TravelLocations(const LivePlayer& player);
/// The places that he has uncovered, in the order in which he chose them.
std::vector<int> SeenTravelLocations(const LivePlayer& player);
/// The place that he is uncovering; null while he is at home.
const TravelWorldLocationState* OpenTravelLocation(const Player& player);
bool HasSeenAllPlaces(const LivePlayer& player);
int TravelStamps(const LivePlayer& player, Time now);

/// Where he may go next: places that he has not been to, those of the last offers only when there are no others. Empty
/// while an offer stands, or he is on his way, or there is nothing left.
struct TravelOffer {
    std::vector<int> etids;
    bool repeatsOld = false;
};
TravelOffer NextTravelOffer(const LivePlayer& player, const std::function<int(int below)>& roll);

PlayerCommand CreateTravelWorldRvCommand(int currencyEtid, int amount);
PlayerCommand CreateTravelWorldOfferCommand(const TravelOffer& offer);
PlayerCommand CreateTravelWorldSelectCommand(int locationEtid);
/// Pays for the square and opens it; with the last one come the rewards of the place.
PlayerCommand CreateTravelWorldUnlockPieceCommand(int pieceIndex);
/// For an experiment in which his progress with turns lapses after a while.
PlayerCommand CreateTravelWorldTimerCommand(bool resetTimer, bool resetAchievement);
void AddTravelWorldCommands(CommandTable& commands);

} // namespace game
