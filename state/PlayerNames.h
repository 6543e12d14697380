#pragma once

// Names of the player's flags, counters and timers. Features may define further names of their own.

namespace game {

// --- Flags
constexpr const char* Flag_WatchedRV = "watched_rv"; // number of rewarded videos that the player has watched
constexpr const char* Flag_TeamsHasSeenTutorial = "has_seen_teams_tutorial";
constexpr const char* Flag_TeamsHasSeenNewFeatureDialog = "has_seen_teams_new_feature";
/// Above 0 while the player is creating a team and has not paid for it yet.
constexpr const char* Flag_TeamIsBeingFounded = "team_is_being_founded";
constexpr const char* Flag_FTUEComplete = "ftue_complete";
/// State of the offer that appears when the player's ad-free time has ended. 1: not shown yet. 2: shown; it may appear
/// again during the 24 hours after the first time.
constexpr const char* Flag_AdFreePrompt = "ad_free_prompt";
constexpr const char* Flag_CustomProfilePicUnlocked = "custom_profile_pic_unlocked";
/// Above 0 if the player may upload a profile picture because the profile was connected to the social network.
constexpr const char* Flag_CustomProfilePicUnlockedFB = "custom_profile_pic_unlocked_fb";
constexpr const char* Flag_SentEmoji = "sent_emoji";

// --- Flags with which tutorials control the power-up bar. Each power-up also has flags of its own, whose names begin
// with its `Flag`: "power_up_hint_disabled", "…_qty_visible" and "…_force_enabled". While "…_force_enabled" is set, the
// power-up is free and works even if the board takes no input.
constexpr const char* Flag_PowerupBarVisible = "powerup_bar_visible"; // if above 0, matches have power-ups
constexpr const char* Flag_PowerupBarQuantityVisible = "powerup_bar_quantity_visible";

// --- Counters
constexpr const char* Counter_MatchesStarted = "MatchesStarted";
constexpr const char* Counter_TurnsCompletedForFeatures = "turns_completed_for_features";
constexpr const char* COUNTER_PURCHASED_PREFIX = "purchased_"; // followed by the name of the product's content record

// --- Timers
constexpr const char* CoinBadgeTimerKey = "lobby_coin_badge_timer";

} // namespace game
