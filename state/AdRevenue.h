#pragma once

#include "state/LivePlayer.h"

namespace game {

// Revenue from the ads that a player has seen, time without ads, and settings that control ads.

/// Adds the revenue of one ad view, in dollars, and saves the player's record. Reports to analytics when the total
/// reaches a milestone.
void TrackAdsRevenue(LivePlayer& player, double rev);

/// Records the CPM of an ad view, in dollars. `categoryName` is "itt" (interstitial), "rv" (rewarded video) or
/// "banner".
void RecordAdRevenue(LivePlayer& player, const std::string& categoryName, float observedCPM, Time now, bool isHighCPM);
/// Returns the average CPM of the oldest `maxSamples` samples; 0 if there are none.
float GetAverageCPM(const Player& player, const std::string& categoryName, int maxSamples);

/// Raises the quality score of interstitials if one has loaded, and lowers it if loading has failed. The score is from
/// 0 to 100.
void LogIttFeedback(LivePlayer& player, bool success);
bool HasEverLoadedHighCPM(const Player& player);
/// Returns how many of a player's first rewarded videos may be replaced with an interstitial.
int GetNumFauxItt(const LivePlayer& player, Time now);

/// Whether the player is a subscriber, or an admin has turned off the ads.
bool AreAdsDisabled(const Player& player);
/// Whether the player's ad-free time is still running.
bool IsAdFree(const Player& player, Time now);
/// Extends the ad-free time. For a subscriber, who sees no ads anyway, the time is stored until the subscription ends.
void AddAdFreeTime(LivePlayer& player, int minutes, Time now);
/// Stops the ad-free time, and stores the remaining minutes for the time after the subscription. Call it when a
/// subscription starts.
void StoreAdFreeTime(LivePlayer& player, Time now);
/// Returns the ad-free minutes that are stored until the subscription ends.
int StoredAdFreeMinutes(const Player& player);
/// Creates the commands that start the stored ad-free time. Run them when the subscription has ended.
std::vector<PlayerCommand> CreateStartStoredAdFreeTimeCommands(const Player& player);
/// Whether this player sees interstitials, banners and other ads that open automatically. Rewarded videos do not depend
/// on this.
bool SeesAds(const Player& player, Time now);
/// Returns "admin_disabled" if an admin has turned off the player's ads; otherwise none.
std::optional<std::string> AreAdsDisabledReason(const Player& player);
const AdTuningComponent& ForcedInterstitialTuning(const LivePlayer& player);
const AdTuningComponent& AdBarTuning(const LivePlayer& player);

/// Returns the player's progress on an ad ladder, which is a series of rewards for watching videos. Returns null if the
/// player has never used it.
const AdLadderState* GetAdLadderState(const Player& player, int ladderEtid);
/// Returns the number of tiers that the player has claimed on the ladder. Returns 0 after the ladder has expired.
int GetAdLadderTier(const LivePlayer& player, int ladderEtid, Time now);

} // namespace game
