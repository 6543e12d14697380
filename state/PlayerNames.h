#pragma once

// Names under which several features keep something of the player.

namespace game {

// --- Flags
constexpr const char* Flag_RateApp = "has_done_rate_app_prompt"; // the version of the prompt that was shown
constexpr const char* Flag_WatchedRV = "watched_rv";             // how many
constexpr const char* Flag_ForceBeginBotMatch = "force_begin_bot_match";
constexpr const char* Flag_TeamsHasSeenTutorial = "has_seen_teams_tutorial";
constexpr const char* Flag_TeamsHasSeenNewFeatureDialog = "has_seen_teams_new_feature";
constexpr const char* Flag_TeamIsBeingFounded = "team_is_being_founded"; // and was not paid for
constexpr const char* Flag_FTUEComplete = "ftue_complete";
constexpr const char* Flag_AdFreePrompt = "ad_free_prompt"; // above 0: tell the player when his time without ads is up
constexpr const char* Flag_CustomProfilePicUnlocked = "custom_profile_pic_unlocked";
constexpr const char* Flag_CustomProfilePicUnlockedFB = "custom_profile_pic_unlocked_fb"; // by the social network
constexpr const char* Flag_SentEmoji = "sent_emoji";
constexpr const char* Flag_SecondChanceSeen = "second_chance_seen";

// --- Flags that tutorials set on the power-up bar. "Force enabled" ones work while the board takes no input, and cost
// nothing.
constexpr const char* Flag_PowerupBarVisible = "powerup_bar_visible"; // above 0: there are power-ups in matches
constexpr const char* Flag_PowerupBarQuantityVisible = "powerup_bar_quantity_visible";
constexpr const char* Flag_PowerUpTimeExtendDisabled = "power_up_time_extend_disabled";
constexpr const char* Flag_PowerUpTimeExtendQtyVisible = "power_up_time_extend_qty_visible";
constexpr const char* Flag_PowerUpTimeExtendForceEnabled = "power_up_time_extend_force_enabled";
constexpr const char* Flag_PowerUpHintDisabled = "power_up_hint_disabled";
constexpr const char* Flag_PowerUpHintQtyVisible = "power_up_hint_qty_visible";
constexpr const char* Flag_PowerUpHintForceEnabled = "power_up_hint_force_enabled";
constexpr const char* Flag_PowerUpSwapDisabled = "power_up_swap_disabled";
constexpr const char* Flag_PowerUpSwapQtyVisible = "power_up_swap_qty_visible";
constexpr const char* Flag_PowerUpSwapForceEnabled = "power_up_swap_force_enabled";
constexpr const char* Flag_PowerUpSuperSwapDisabled = "power_up_super_swap_disabled";
constexpr const char* Flag_PowerUpSuperSwapQtyVisible = "power_up_super_swap_qty_visible";
constexpr const char* Flag_SoloPowerUpRevealWrongDisabled = "solo_power_up_reveal_wrong_disabled";
constexpr const char* Flag_SoloPowerUpRevealWrongQtyVisible = "solo_power_up_reveal_wrong_qty_visible";
constexpr const char* Flag_SoloPowerUpRevealHintDisabled = "solo_power_up_reveal_hint_disabled";
constexpr const char* Flag_SoloPowerUpRevealHintQtyVisible = "solo_power_up_reveal_hint_qty_visible";
constexpr const char* Flag_SoloPowerUpRevealLettersDisabled = "solo_power_up_reveal_letters_disabled";
constexpr const char* Flag_SoloPowerUpRevealLettersQtyVisible = "solo_power_up_reveal_letters_qty_visible";
constexpr const char* Flag_WordlyPowerUpRemoveDisabled = "wordly_power_up_remove_disabled";
constexpr const char* Flag_WordlyPowerUpRemoveQtyVisible = "wordly_power_up_remove_qty_visible";
constexpr const char* Flag_WordlyPowerUpHighlightDisabled = "wordly_power_up_highlight_disabled";
constexpr const char* Flag_WordlyPowerUpHighlightQtyVisible = "wordly_power_up_highlight_qty_visible";
constexpr const char* Flag_WordlyPowerUpCorrectDisabled = "wordly_power_up_correct_disabled";
constexpr const char* Flag_WordlyPowerUpCorrectQtyVisible = "wordly_power_up_correct_qty_visible";

// --- Counters
constexpr const char* Counter_MatchesStarted = "MatchesStarted";
constexpr const char* Counter_TurnsCompletedForFeatures = "turns_completed_for_features";
constexpr const char* COUNTER_PURCHASED_PREFIX = "purchased_"; // followed by the name of the store's record

// --- Timers
constexpr const char* Timer_AdFreePromptOver = "ad_free_prompt_over"; // from when on that prompt no longer comes
constexpr const char* CoinBadgeTimerKey = "lobby_coin_badge_timer";

// --- Power-ups
constexpr const char* PowerUp_TimeExtend = "time_extend";
constexpr const char* PowerUp_Hint = "hint";
constexpr const char* PowerUp_Swap = "swap";
constexpr const char* PowerUp_SuperSwap = "super_swap";

} // namespace game
