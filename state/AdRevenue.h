#pragma once

#include "state/LivePlayer.h"

namespace game {

// What advertisers pay for this player, and what that means for the ads he gets.

/// Revenue of one ad in dollars. Changes the player outside a command and has him saved.
void TrackAdsRevenue(LivePlayer& player, double rev);

/// Keeps the latest prices of a thousand views, in dollars, by category: "itt", "rv" and "banner", the first two also
/// apart for high and ordinary ones.
void RecordAdRevenue(LivePlayer& player, const std::string& categoryName, float observedCPM, Time now, bool isHighCPM);
/// Over the first prices that are kept, which are the oldest.
float GetAverageCPM(const Player& player, const std::string& categoryName, int maxSamples);

/// A score from 0 to 100 that falls where interstitials fail.
void LogIttFeedback(LivePlayer& player, bool success);
bool HasEverLoadedHighCPM(const Player& player);
/// For how many of a player's first videos an interstitial may stand in.
int GetNumFauxItt(const LivePlayer& player, Time now);

/// Subscribers see none.
bool AreAdsDisabled(const Player& player);
/// Whether he has time without ads.
bool IsAdFree(const Player& player, Time now);
/// More of it, which follows what he has. Subscribers see no ads anyway: theirs waits.
void AddAdFreeTime(LivePlayer& player, int minutes, Time now);
/// He subscribes: what is left of it waits.
void KeepAdFreeTime(LivePlayer& player, Time now);
/// How much waits until his subscription ends.
int AdFreeMinutesKept(const Player& player);
/// The subscription has ended, and it begins.
std::vector<PlayerCommand> CreateBeginKeptAdFreeTimeCommands(const Player& player);
/// Whether ads may come that he has not asked for.
bool SeesAds(const Player& player, Time now);
/// For analytics; nothing for subscribers.
std::optional<std::string> AreAdsDisabledReason(const Player& player);
const AdTuningComponent& ForcedInterstitialTuning(const LivePlayer& player);
const AdTuningComponent& AdBarTuning(const LivePlayer& player);

/// Null for a ladder that the player has never climbed.
const AdLadderState* GetAdLadderState(const Player& player, int ladderEtid);
/// The player's tier of the ladder; 0 once its time is over.
int GetAdLadderTier(const LivePlayer& player, int ladderEtid, Time now);

} // namespace game
