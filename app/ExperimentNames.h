#pragma once

#include <string_view>

// Every experiment that the game asks about: the constant in code, and the name under which the backend sets a variant.
// clang-format off
#define EXPERIMENT_NAMES(X) \
    X(RewardedApp, "rewarded_app") X(TeamEvents, "team_events") X(ApsRetryItt, "aps_retry_itt") \
    X(ApsRetryBanner, "aps_retry_banner") X(ApsRequestBanner, "aps_request_banner") X(ApsRetryRv, "aps_retry_rv") \
    X(AdIncentAggro01, "ad_incent_aggro_01") X(AdRetryLinear01, "ad_retry_linear_01") X(IttAggro01, "itt_aggro_01") \
    X(OptimizeVideoAdsCpm01, "optimize_video_ads_cpm_01") X(IapReview, "iap_review") \
    X(SubscriptionOfferVariant01, "subscription_offer_variant_01") \
    X(SubscriptionSecondOfferVariant01, "subscription_second_offer_variant_01") X(IttCpmAggro01, "itt_cpm_aggro_01") \
    X(FreeRevealVariant01, "free_reveal_variant_01") X(TestExperiment, "test_experiment") X(RcTestInt, "rc_test_int") \
    X(NeftaIntegration01, "nefta_integration_01") X(ConsentManagementPlatform, "consent_management_platform") \
    X(InterstitialSkip, "interstitial_skip") X(ActiveMatch, "active_match") X(SkipTutorial, "skip_tutorial") \
    X(InterstitialFrequency03, "interstitial_frequency_03") X(GameAdBar, "game_ad_bar") X(TurnsRv, "turns_rv") \
    X(IncentivizedFbConnect, "incentivized_fb_connect") \
    X(IncentivizedFbConnectPrompt, "incentivized_fb_connect_prompt") X(CoinEconomy01, "coin_economy_01") \
    X(VipAdInterstitial, "vip_ad_interstitial") X(RvCpmRewardBoost01, "rv_cpm_reward_boost_01") \
    X(EngagementReward01, "engagement_reward_01") X(StarterPackPresentation01, "starter_pack_presentation_01") \
    X(SoloEvent, "solo_event") X(WhaleRv, "whale_rv") X(Ftue, "ftue") X(Ftue02, "ftue_02") \
    X(CrownsRewardFrequency02, "crowns_reward_frequency_02") X(BotsInTutorialMatch, "bots_in_tutorial_match") \
    X(SkipLobbyTutorial, "skip_lobby_tutorial") X(HardMatchMaking01, "hard_match_making_01") \
    X(SlimTutorialDialog, "slim_tutorial_dialog") X(PartialFillBoards, "partial_fill_boards") X(DevEvent, "dev_event") \
    X(LtPowerup, "lt_powerup") X(StarterBundlePricing01, "starter_bundle_pricing_01") \
    X(VipAdInterstitialFrequency, "vip_ad_interstitial_frequency") X(TrifoldOffer01, "trifold_offer_01") \
    X(DtcPowerUps, "dtc_power_ups") X(RandomizedFTUELevels, "randomized_ftue_levels_01") X(KeepStreak, "keep_streak") \
    X(WendlowCrossPromote, "wendlow_cross_promote") X(FeatureLeagues, "feature_leagues") \
    X(FeatureAchievements, "feature_achievements") X(FeatureIncentivizedIdfa, "feature_incentivized_idfa") \
    X(FeatureLeagueBooster, "feature_league_booster") X(HighCpmInterstitials, "high_cpm_interstitials") \
    X(AdRestrictLowendDevices01, "ad_restrict_lowend_devices_01") X(HighCpmRvs, "high_cpm_rvs") \
    X(SecondChance, "second_chance") X(SuperSwap, "super_swap") X(UiNewGame, "ui_new_game") \
    X(WhaleRvV2, "whale_rv_v2") X(HighCpmInterBeforeTurn, "high_cpm_inter_before_turn") X(IapNoAds, "iap_no_ads") \
    X(RvBeforeTurn, "rv_before_turn") X(RvBeforeTurnDj, "rv_before_turn_dj") X(BotMatchList, "bot_match_list") \
    X(VipIapBundle, "vip_iap_bundle") X(KeepStreakRv, "keep_streak_rv") X(SecondChanceRv, "second_chance_rv") \
    X(HighCpmGameboardRv, "high_cpm_gameboard_rv") X(HighCpmRouletteRv, "high_cpm_roulette_rv") \
    X(InviteFriends, "invite_friends") X(MatchWaitingRv, "match_waiting_rv") \
    X(VipAdInterstitialFrequencyDev, "vip_ad_interstitial_frequency_dev") \
    X(LiveopsLeagueWeekend01, "liveops_league_weekend_01") X(DailyGoals, "daily_goals") \
    X(DailyGoalsDev, "daily_goals_dev") X(QuickHit7, "quick_hit_7") X(QuickHit3, "quick_hit_3") \
    X(FeatureSeasonalAchievements, "feature_seasonal_achievements") X(FeatureDailyBonus, "feature_daily_bonus") \
    X(IdfaNativePrompt, "idfa_native_prompt") X(LtoBundles01, "lto_bundles_01") \
    X(FeatureSoloMode, "feature_solo_mode") X(BotDifficultyDev, "bot_difficulty_dev") \
    X(PlayerMissions2, "player_missions_2") X(NativeAds, "native_ads") X(NativeAdsUnlock, "native_ads_unlock") \
    X(AdChainWaterfall, "ad_chain_waterfall") X(DuelJourney, "duel_journey") X(FirstIap2x, "first_iap_2x") \
    X(LightningModeOff, "lightning_mode_off") X(LtoPopupFrequency, "lto_popup_frequency") \
    X(Localization, "localization") X(FeatureSeasonalLeaderboard, "feature_seasonal_leaderboard") \
    X(MrecAds, "mrec_ads") X(SubNewRewards, "sub_new_rewards") X(LevelCreatorService, "level-creator-service") \
    X(VeryEasyEarlyBots, "very_easy_early_bots") X(EasyBotMatchInvite, "easy_bot_match_invite") \
    X(SoloMeta, "solo_meta") X(SoloShop, "solo_shop") X(TutorialLetterHinter, "tutorial_letter_hinter") \
    X(TutorialProgressMeter, "tutorial_progress_meter") X(TutorialDelayedTimer, "tutorial_delayed_timer") \
    X(LowCoinsDialog, "low_coins_dialog") X(EndOfTurnMrec, "end_of_turn_mrec") \
    X(AggressiveDjRedirect01, "aggressive_dj_redirect_01") X(SkipFacebookInit, "skip_facebook_init") \
    X(FeatureCosmetics, "feature_cosmetics") X(VeryHardBots, "very_hard_bots") X(DuelJourneyFtue, "duel_journey_ftue") \
    X(DuelJourneyHardMode, "duel_journey_hard_mode") X(FtueEasyBots, "ftue_easy_bots") \
    X(FeatureShopPrizeWheel, "feature_shop_prize_wheel") X(CosmeticsIapReview, "cosmetics_iap_review") \
    X(FeatureTeams, "feature_teams") X(FeatureIttUnlock, "feature_itt_unlock") X(QuickHit19, "quick_hit_19") \
    X(LobbyUi01, "lobby_ui_01") X(SeasonalYearly, "seasonal_yearly") X(SeasonalTest, "seasonal_test") \
    X(FeaturePointsChest, "feature_points_chest") X(HowToPlayTutorialDialog01, "how_to_play_tutorial_dialog_01") \
    X(AutoMatchEnd, "auto_match_end") X(KeepStreakLastChance, "keep_streak_last_chance") \
    X(SoloJourney, "solo_journey") X(EarlyMrec01, "early_mrec_01") X(ManualMrec01, "manual_mrec_01") \
    X(FeaturePickPrize, "feature_pick_prize") X(HighCpmIttAggressive, "high_cpm_itt_aggressive") \
    X(HighCpmRvUi, "high_cpm_rv_ui") X(HighCpmRvUiFreq, "high_cpm_rv_ui_freq") \
    X(HighCpmRvUiPayerBonus, "high_cpm_rv_ui_payer_bonus") X(FeatureThemedDaily, "feature_themed_daily") \
    X(CuratedFtueAdditions01, "curated_ftue_additions_01") X(CollectionEvent002, "collection_event_002") \
    X(FauxItt, "faux_itt") X(NextMatch3Things, "next_match_3_things") X(NewPlayerMatches, "new_player_matches") \
    X(HighCpmUiCycle, "high_cpm_ui_cycle") X(PowerupHighcpmRv, "powerup_highcpm_rv") \
    X(FtueUnlockingFeatures, "ftue_unlocking_features") X(HighCpmDefaultIttSkip, "high_cpm_default_itt_skip") \
    X(IapOfferInCarousel, "iap_offer_in_carousel") X(EarlyTurnRvDisabled, "early_turn_rv_disabled") \
    X(FeatureTravelWorld, "feature_travel_world") X(TravelIapReview, "travel_iap_review") \
    X(CollectionEvent003, "collection_event_003") X(ThirtyFpsInitial01, "thirty_fps_initial_01") \
    X(FeatureWordly, "feature_wordly") X(LightningMatchBots, "lightning_match_bots") \
    X(FeatureFriendsList, "feature_friends_list") X(FriendsListLimit, "friends_list_limit") \
    X(HalloweenBundleTile, "halloween_bundle_tile") X(CollectionEvent004, "collection_event_004") \
    X(CuratedLevelFTUE, "curated_level_ftue_01") X(RvIttPush01, "rv_itt_push_01") \
    X(FeatureDailyLoginCalendar, "feature_daily_login_calendar") X(DjEngagement01, "dj_engagement_01") \
    X(InitialCoin01, "initial_coin_01") X(DjNonPayer, "dj_non_payer") X(FeatureSurvivorMode, "feature_survivor_mode") \
    X(FeaturePiggyBank, "feature_piggy_bank") X(VaravXpromo, "varav_xpromo") \
    X(PointsMultiClassicMode01, "points_multi_classic_mode_01") \
    X(PointsMultiCoinsForPayers01, "points_multi_coins_for_payers_01") X(EndTurnV2, "end_turn_v2") \
    X(CollectionEvent005, "collection_event_005") X(CollectionEventIap, "collection_event_iap") \
    X(ThanksgivingBundleTile, "thanksgiving_bundle_tile") X(WordlyStreak, "wordly_streak") \
    X(WordlyVariant, "wordly_variant") X(FeatureRewardPass, "feature_reward_pass") \
    X(RewardPassNoTimer, "reward_pass_no_timer") X(RewardPassTuning, "reward_pass_tuning") \
    X(IapAdFreeTime, "iap_ad_free_time") X(IapPayerShop, "iap_payer_shop") \
    X(IapPayerShopReview, "iap_payer_shop_review") X(CrownChestOff, "crown_chest_off") \
    X(CollectionEventRoulette, "collection_event_roulette") X(SurvivorLeaderboard, "survivor_leaderboard") \
    X(SurvivorLeaderboardFast, "survivor_leaderboard_fast") X(SurvivorTuning, "survivor_tuning") \
    X(SoloDifficulty, "solo_difficulty") X(TutorialInterstitials01, "tutorial_interstitials_01") \
    X(WptIteration, "wpt_iteration") X(ShopTiles, "shop_tiles") X(ShopTilesReview, "shop_tiles_review") \
    X(LtoSeasonalVariant, "lto_seasonal_variant") X(CollectionEvent006, "collection_event_006") \
    X(DeveloperCheatMenu, "developer_cheat_menu") X(FaqRedesign, "faq_redesign") \
    X(WelcomeBackPack, "welcome_back_pack") X(IapInitRetry, "iap_init_retry") X(ShopUxV3, "shop_ux_v3") \
    X(ProgressiveIap, "progressive_iap") X(EarlyTileStileUnlock, "early_tile_stile_unlock") \
    X(EarlyAdBar, "early_ad_bar") X(MiniShop, "mini_shop") X(DeferAccountSetup, "defer_account_setup") \
    X(MiniFTUEBoard, "mini_ftue_board") X(RvIttCooldown, "rv_itt_cooldown") \
    X(InterstitialFrequency05, "interstitial_frequency_05") X(EndMatchButtons, "end_match_buttons") \
    X(EndMatchButtons02, "end_match_buttons_02") X(DirectRevealPowerup, "direct_reveal_powerup") \
    X(DirectRevealPowerup02, "direct_reveal_powerup_02") X(FixMatchGameState, "fix_match_game_state") \
    X(DoneBtnReposition, "done_btn_reposition") X(DoneBtnReposition02, "done_btn_reposition_02") \
    X(ExtendedHaptics01, "extended_haptics_01") X(AdFreeBundle01, "ad_free_bundle_01") \
    X(FrenchCuratedBoards, "french_curated_boards_01") X(FewerCuratedFTUEBoards, "fewer_curated_ftue_boards_01") \
    X(UnlockingFeatures01, "unlocking_features_01") X(CollectionEventGems, "collection_event_gems") \
    X(StarsRating, "stars_rating") X(DisableWeekendTourney, "disable_weekend_tourney") \
    X(MatchFeedback, "match_feedback") X(FacebookConnectEnabled, "facebook_connect_enabled") \
    X(CosmeticAvatars, "cosmetic_avatars") X(EndTurnSequence01, "end_turn_sequence_01") \
    X(InfinitePrizeWheel, "infinite_prize_wheel") X(BoardSizeReminder, "board_size_reminder") \
    X(SeasonalProgressiveIap, "seasonal_progressive_iap") X(BotDifficultyStreak, "bot_difficulty_streak") \
    X(DailyBrainChallenge, "daily_brain_challenge") X(WptLeagues, "wpt_leagues") \
    X(RewardPassReminder, "reward_pass_reminder") X(StarterBundles, "starter_bundles") \
    X(ShowTilesFirstTurn, "show_tiles_first_turn") X(PuCostInc, "pu_cost_inc") X(AdFreeTimeUp, "ad_free_time_up") \
    X(SoloStreakOnLobby, "solo_streak_on_lobby") X(CustomProfilePic, "custom_profile_pic") \
    X(VipAdInterstitial02, "vip_ad_interstitial_02") X(FeatureCosmeticEmojis, "feature_cosmetic_emojis") \
    X(WackyMode, "wacky_mode") X(CollectionsInfiniteRoulette, "collections_infinite_roulette") \
    X(BotPlaybackDelay, "bot_playback_delay") X(NonHighCpmRoulette, "non_high_cpm_roulette") \
    X(HighCpmInfiniteRoulette, "high_cpm_infinite_roulette") X(GoogleLogin, "google_login") \
    X(HighCpmIttAggressive02, "high_cpm_itt_aggressive_02") X(InterstitialFrequency06, "interstitial_frequency_06") \
    X(InterstitialFrequency07, "interstitial_frequency_07") X(InterstitialFrequency09, "interstitial_frequency_09") \
    X(BotsForever, "bots_forever") X(SecondChanceSkin, "second_chance_skin") X(AndroidHaptics, "android_haptics") \
    X(GemPersonalizeReminder, "gem_personalize_reminder") X(ForcedPowerupFtue01, "forced_powerup_ftue_01") \
    X(NoItt01, "no_itt_01") X(RaceMode, "race_mode") X(LtoAvatars, "lto_avatars") \
    X(GameFinishedRoulette, "game_finished_roulette") X(Varav, "varav") X(HighCpmNonWatchers, "high_cpm_non_watchers") \
    X(HotToPlayBtn, "hot_to_play_btn") X(WordJumble, "word_jumble") X(FeatureFriendsListV2, "feature_friends_list_v2") \
    X(ShopFreeCoins, "shop_free_coins") X(TiredOfAds, "tired_of_ads") X(IapPrizeWheel, "iap_prize_wheel") \
    X(AppOpenAds, "app_open_ads") X(SimilarBotMatch, "similar_bot_match") X(PointsMultiplier, "points_multiplier") \
    X(ShopInTabForever, "shop_in_tab_forever") X(PremiumFrames, "premium_frames") \
    X(BannerCloseBtn, "banner_close_btn") X(RejectedPopupFrequency, "rejected_popup_frequency") \
    X(ZoomTutorialPopup, "zoom_tutorial_popup") X(ClueFontSizeIncrease, "clue_font_size_increase") \
    X(ProgressionQuest, "progression_quest") X(FtueTweaks01, "ftue_tweaks_01") \
    X(ThreeItemBuyAllLto01, "three_item_buy_all_lto_01") X(AdsFreeIcon, "ads_free_icon") \
    X(SeasonalPrizeWheel, "seasonal_prize_wheel") X(VipAdInterstitial03, "vip_ad_interstitial_03") \
    X(SecondChanceFree, "second_chance_free") X(RollButton, "roll_button") X(InstantSwap, "instant_swap") \
    X(ReactivatedPlayerMatches, "reactivated_player_matches") X(IdfaBackgroundPrompt, "idfa_background_prompt") \
    X(CycleAdUnits, "cycle_ad_units") X(BannerHeightAdjustmentAbs, "banner_height_adjustment_abs") \
    X(BannerHeightAdjustmentPercent, "banner_height_adjustment_percent") X(LeagueUiChanges, "league_ui_changes") \
    X(DailyBonusRvLadder, "daily_bonus_rv_ladder") X(UniversalGameConfiguration, "universal_game_configuration") \
    X(Freecash, "freecash") X(FtueSkip, "ftue_skip") X(FtueDetails, "ftue_details") \
    X(FtueDailyGoals, "ftue_daily_goals") X(FtueFilledMore, "ftue_filled_more") \
    X(AchievementsUxChange, "achievements_ux_change") X(StarterBundle02, "starter_bundle_02") \
    X(CoinBundle01b, "coin_bundle_01b") X(PerfectDeal02, "perfect_deal_02")
// clang-format on

namespace game::ExperimentNames {

#define X(constant, name) inline constexpr std::string_view constant = name;
EXPERIMENT_NAMES(X)
#undef X

#define X(constant, name) constant,
inline constexpr std::string_view All[] = {EXPERIMENT_NAMES(X)};
#undef X

} // namespace game::ExperimentNames

namespace client {
namespace ExperimentNames = game::ExperimentNames;
}
