#pragma once

#include "state/LivePlayer.h"

namespace game {

// Ad revenue of the player, and the ad settings that depend on it.

/// Adds the revenue of one ad, in dollars. Changes the record outside a command, then triggers a save.
void TrackAdsRevenue(LivePlayer& player, double rev);

/// Records a CPM sample, in dollars, for "itt", "rv" or "banner". Samples of the first two are also stored by price, as
/// in "rv_high" and "rv_default".
void RecordAdRevenue(LivePlayer& player, const std::string& categoryName, float observedCPM, Time now, bool isHighCPM);
/// Returns the average CPM of the oldest `maxSamples` samples; 0 if there are none.
float GetAverageCPM(const Player& player, const std::string& categoryName, int maxSamples);

/// Updates the quality score of interstitials, 0 to 100, which falls when they fail.
void LogIttFeedback(LivePlayer& player, bool success);
bool HasEverLoadedHighCPM(const Player& player);
/// Returns for how many of a player's first rewarded videos an interstitial may be shown instead.
int GetNumFauxItt(const LivePlayer& player, Time now);

/// Whether the player is a subscriber, or an admin has turned off the ads.
bool AreAdsDisabled(const Player& player);
/// Whether the player's ad-free time is running.
bool IsAdFree(const Player& player, Time now);
/// Extends the ad-free time. For a subscriber, it is stored until the subscription ends.
void AddAdFreeTime(LivePlayer& player, int minutes, Time now);
/// Stores the remaining ad-free time when a subscription starts.
void StoreAdFreeTime(LivePlayer& player, Time now);
/// Returns the ad-free time that is stored until the subscription ends.
int StoredAdFreeMinutes(const Player& player);
/// Starts the stored ad-free time once the subscription has ended.
std::vector<PlayerCommand> CreateStartStoredAdFreeTimeCommands(const Player& player);
/// Whether to show ads that the player has not requested.
bool SeesAds(const Player& player, Time now);
/// Returns "admin_disabled" for analytics if an admin has turned off the ads; none otherwise, also for subscribers.
std::optional<std::string> AreAdsDisabledReason(const Player& player);
const AdTuningComponent& ForcedInterstitialTuning(const LivePlayer& player);
const AdTuningComponent& AdBarTuning(const LivePlayer& player);

/// Returns null if the player has never used this ladder.
const AdLadderState* GetAdLadderState(const Player& player, int ladderEtid);
/// Returns the player's tier of the ladder; 0 once the ladder has expired.
int GetAdLadderTier(const LivePlayer& player, int ladderEtid, Time now);

} // namespace game
