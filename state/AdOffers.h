#pragma once

#include "state/LivePlayer.h"

namespace game {

// Decides when rewarded videos are offered, and how large their rewards are. Players whose ads earn a high CPM (revenue
// per thousand views) get higher rewards.

/// Returns how much the reward for a rewarded video is increased, as a level from 0 to 3.
int GetRVBoostLevel(const LivePlayer& player);
/// Returns a level from 0 to 3 for the CPM (revenue per thousand views) of the last loaded interstitial. 0 is normal,
/// and 1 stands for a low CPM. At 2 and 3, the player sees more interstitials.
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
