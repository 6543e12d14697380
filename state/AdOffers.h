#pragma once

#include "state/LivePlayer.h"

namespace game {

// Decides when rewarded videos are offered, and how large their rewards are. Players whose ads earn a high CPM (revenue
// per thousand views) get higher rewards.

/// Returns the level, from 0 to 3, by which the reward for a rewarded video is increased. It depends on the CPM of the
/// video that was loaded last. Always 0 for players who are not in the experiment.
int GetRVBoostLevel(const LivePlayer& player);
/// Returns the CPM level of the interstitial that was loaded last: 3 or 2 for a high CPM, 0 for an average one, and 1
/// for the lowest. Players with level 2 or 3 see more interstitials. Returns 0 if none has been loaded, and for players
/// who are not in the experiment.
int GetITTBoostLevel(const LivePlayer& player);

// --- Rewarded videos that are offered before a turn: either after a number of turns, or at random up to a daily limit.
/// Returns the first option whose requirements the player meets; null if there is none.
const RvBeforeTurnOption* GetRvBeforeTurnTuning(const LivePlayer& player, Time now);
bool ShouldShowRvBeforeTurn(LivePlayer& player, Time now);
void ResetRvBeforeTurnCounter(LivePlayer& player);
void IncRvBeforeTurnCounter(LivePlayer& player);

// --- Videos that are rewarded with coins, offered when the player has too few coins. All screens share one daily
// limit.
bool CanWatchCoinVideo(const LivePlayer& player);
/// Creates the commands that give the coins and count the video towards the daily limit.
std::vector<PlayerCommand> CreateCoinVideoReward(const LivePlayer& player, int coins, const std::string& source);

} // namespace game
