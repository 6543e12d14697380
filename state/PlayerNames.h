#pragma once

// Names of flags, counters and timers that several features use. Those of a single feature are defined with that
// feature.

namespace game {

// --- Flags
constexpr const char* Flag_WatchedRV = "watched_rv"; // the number of rewarded videos watched
constexpr const char* Flag_TeamsHasSeenTutorial = "has_seen_teams_tutorial";
constexpr const char* Flag_TeamsHasSeenNewFeatureDialog = "has_seen_teams_new_feature";
constexpr const char* Flag_TeamIsBeingFounded = "team_is_being_founded"; // above 0 until a new team is paid for
constexpr const char* Flag_FTUEComplete = "ftue_complete";
constexpr const char* Flag_AdFreePrompt = "ad_free_prompt"; // above 0: tell the player when the ad-free time is over
constexpr const char* Flag_CustomProfilePicUnlocked = "custom_profile_pic_unlocked";
constexpr const char* Flag_CustomProfilePicUnlockedFB = "custom_profile_pic_unlocked_fb"; // unlocked by connecting
constexpr const char* Flag_SentEmoji = "sent_emoji";

// --- Flags that tutorials set on the power-up bar. Each power-up has more of its own, which begin with its `Flag`:
// "power_up_hint_disabled", "…_qty_visible", and "…_force_enabled" for one that works while the board takes no input,
// and costs nothing.
constexpr const char* Flag_PowerupBarVisible = "powerup_bar_visible"; // above 0: there are power-ups in matches
constexpr const char* Flag_PowerupBarQuantityVisible = "powerup_bar_quantity_visible";

// --- Counters
constexpr const char* Counter_MatchesStarted = "MatchesStarted";
constexpr const char* Counter_TurnsCompletedForFeatures = "turns_completed_for_features";
constexpr const char* COUNTER_PURCHASED_PREFIX = "purchased_"; // followed by the name of the store's record

// --- Timers
constexpr const char* CoinBadgeTimerKey = "lobby_coin_badge_timer";

} // namespace game
