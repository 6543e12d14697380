#pragma once

#include "state/LivePlayer.h"

namespace game {

// Offers of rewarded videos, and higher rewards where advertisers pay well.

/// Returns the boost of video rewards, 0 to 3, by the CPM of the next video; 0 outside the experiment.
int GetRVBoostLevel(const LivePlayer& player);
/// Returns the CPM level of the next interstitial: 2 and 3 for a high CPM, at which more interstitials are shown, 0 for
/// an average one, and 1 for the lowest. Returns 0 outside the experiment.
int GetITTBoostLevel(const LivePlayer& player);

// --- Rewarded videos before a turn: after a number of turns, or at random up to a daily limit.
/// Returns the first option whose requirements the player meets; null if there is none.
const RvBeforeTurnOption* GetRvBeforeTurnTuning(const LivePlayer& player, Time now);
bool ShouldShowRvBeforeTurn(LivePlayer& player, Time now);
void ResetRvBeforeTurnCounter(LivePlayer& player);
void IncRvBeforeTurnCounter(LivePlayer& player);

// --- Videos for coins, offered where the player is short of them. All places share one daily limit.
bool CanWatchCoinVideo(const LivePlayer& player);
/// Creates the commands that give the coins and count the video.
std::vector<PlayerCommand> CreateCoinVideoReward(const LivePlayer& player, int coins, const std::string& source);

} // namespace game
