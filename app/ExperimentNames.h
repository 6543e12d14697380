#pragma once

#include <string_view>

// Every experiment: its constant, its name in the configuration, and its effect. If no variant is given, every variant
// above 0 has the effect. docs/names.md says where a player's variant comes from.
// clang-format off
#define EXPERIMENT_NAMES(X) \
    X(AchievementsUxChange, "achievements_ux_change", "1: completed achievements are announced prominently") \
    X(AdChainWaterfall, "ad_chain_waterfall", "prompts and ads are tried in one chain until one is shown") \
    X(AdFreeBundle01, "ad_free_bundle_01", "1 to 3: which ad-free period is sold between turns") \
    X(AdFreeTimeUp, "ad_free_time_up", "offer after an ad-free period: 2 a subscription, else a bundle") \
    X(AdRestrictLowendDevices01, "ad_restrict_lowend_devices_01", "low-end devices show fewer ad formats") \
    X(AdRetryLinear01, "ad_retry_linear_01", "failed ad loads are retried every 30 s, without backoff") \
    X(AggressiveDjRedirect01, "aggressive_dj_redirect_01", "by variant: which events redirect to the duel journey") \
    X(AppOpenAds, "app_open_ads", "shows an ad when the app opens") \
    X(ApsRequestBanner, "aps_request_banner", "1: requests new bids after each banner impression") \
    X(ApsRetryBanner, "aps_retry_banner", "1: retries failed bid requests for banners") \
    X(ApsRetryItt, "aps_retry_itt", "1: retries failed bid requests for interstitials") \
    X(ApsRetryRv, "aps_retry_rv", "1: retries failed bid requests for rewarded videos") \
    X(BannerCloseBtn, "banner_close_btn", "the banner has a close button, which offers a subscription") \
    X(BoardSizeReminder, "board_size_reminder", "suggests smaller boards after 2 large ones (1), else after 10") \
    X(BotDifficultyDev, "bot_difficulty_dev", "all bots use the test difficulty") \
    X(BotDifficultyStreak, "bot_difficulty_streak", "bots get harder with each win of a streak") \
    X(BotMatchList, "bot_match_list", "the waiting panel offers matches against bots") \
    X(BotPlaybackDelay, "bot_playback_delay", "a bot's turn is shown after a delay") \
    X(BotsForever, "bots_forever", "every new match is against a bot") \
    X(BotsInTutorialMatch, "bots_in_tutorial_match", "bots in the first matches look like human players") \
    X(ClueFontSizeIncrease, "clue_font_size_increase", "1: clues can have a larger font") \
    X(CoinEconomy01, "coin_economy_01", "3: extra time costs more coins") \
    X(CollectionsInfiniteRoulette, "collections_infinite_roulette", "a collection's wheel has unlimited paid spins") \
    X(ConsentManagementPlatform, "consent_management_platform", "the consent form comes from an external provider") \
    X(CosmeticAvatars, "cosmetic_avatars", "collectible profile pictures") \
    X(CosmeticsIapReview, "cosmetics_iap_review", "shows bundles with cosmetics for the app stores' review") \
    X(CrownsRewardFrequency02, "crowns_reward_frequency_02", "how often a rewarded video is offered after a turn") \
    X(CuratedFtueAdditions01, "curated_ftue_additions_01", "hides controls on the first boards: 1 many, 2 fewer") \
    X(CuratedLevelFTUE, "curated_level_ftue_01", "size of the handmade first boards: 1 small, 2 medium, 3 large") \
    X(CycleAdUnits, "cycle_ad_units", "rotates through the ad networks' ad units") \
    X(DailyBrainChallenge, "daily_brain_challenge", "the daily brain challenge unlocks by matches (1) or turns (2)") \
    X(DeferAccountSetup, "defer_account_setup", "asks for the player's name only after the first matches") \
    X(DirectRevealPowerup, "direct_reveal_powerup", "a power-up that places a letter on the board") \
    X(DirectRevealPowerup02, "direct_reveal_powerup_02", "like direct_reveal_powerup, at another position of the bar") \
    X(DjNonPayer, "dj_non_payer", "an easier duel journey for non-payers; a video revives") \
    X(DoneBtnReposition, "done_btn_reposition", "the board always shows the button 'Done'") \
    X(DoneBtnReposition02, "done_btn_reposition_02", "like done_btn_reposition, with a hint at the new position") \
    X(DtcPowerUps, "dtc_power_ups", "power-ups show their price in coins") \
    X(DuelJourneyFtue, "duel_journey_ftue", "new players get a separate first duel journey") \
    X(DuelJourneyHardMode, "duel_journey_hard_mode", "a finished duel journey can be played again, harder") \
    X(EarlyTileStileUnlock, "early_tile_stile_unlock", "tile styles unlock earlier") \
    X(EasyBotMatchInvite, "easy_bot_match_invite", "the first match invitation comes from an easy bot") \
    X(EndOfTurnMrec, "end_of_turn_mrec", "a large ad on the waiting panel") \
    X(EndTurnSequence01, "end_turn_sequence_01", "adds up a turn's points before they move to the score") \
    X(EndTurnV2, "end_turn_v2", "1: shows a turn's progress bars before the opponent's turn") \
    X(EngagementReward01, "engagement_reward_01", "a daily goal of turns replaces the crowns after a match") \
    X(FacebookConnectEnabled, "facebook_connect_enabled", "players can sign up with the social network") \
    X(FaqRedesign, "faq_redesign", "the newer design of settings and profile") \
    X(FeatureCosmeticEmojis, "feature_cosmetic_emojis", "2: collectible emojis, with a hint on the board") \
    X(FeatureCosmetics, "feature_cosmetics", "1: a tile style applies to the whole board") \
    X(FeatureDailyLoginCalendar, "feature_daily_login_calendar", "login calendar: 1 opens games, 2 also has rewards") \
    X(FeatureIncentivizedIdfa, "feature_incentivized_idfa", "a reward for allowing ad tracking") \
    X(FeaturePointsChest, "feature_points_chest", "2: the letter chest has its test content") \
    X(FeatureTravelWorld, "feature_travel_world", "2: places of the travel world expire") \
    X(FewerCuratedFTUEBoards, "fewer_curated_ftue_boards_01", "two handmade first boards instead of three") \
    X(FirstIap2x, "first_iap_2x", "bundles for the first purchase have twice the content") \
    X(FixMatchGameState, "fix_match_game_state", "repairs damaged letters in the state of a match") \
    X(ForcedPowerupFtue01, "forced_powerup_ftue_01", "a mandatory tutorial for each power-up") \
    X(Freecash, "freecash", "a reward for opening the sign-up page of a partner") \
    X(FrenchCuratedBoards, "french_curated_boards_01", "new players who play in French get handmade boards") \
    X(Ftue, "ftue", "3 and 5: counts a new player's first boards as played") \
    X(FtueDailyGoals, "ftue_daily_goals", "1: a simpler waiting panel") \
    X(FtueDetails, "ftue_details", "changes for new players, such as wheel jackpots and later offers") \
    X(FtueEasyBots, "ftue_easy_bots", "a new player's first matches are against easy bots") \
    X(FtueFilledMore, "ftue_filled_more", "1: the first boards start with more letters filled in") \
    X(FtueSkip, "ftue_skip", "1: new players can skip the rest of the first boards") \
    X(FtueTweaks01, "ftue_tweaks_01", "new players: simpler home screen, videos before turns") \
    X(GameFinishedRoulette, "game_finished_roulette", "a spin of the prize wheel after some of the first matches") \
    X(GemPersonalizeReminder, "gem_personalize_reminder", "reminds players that gems buy cosmetics") \
    X(HardMatchMaking01, "hard_match_making_01", "share of large boards against bots: 1 all, 2 half, 3 none") \
    X(HighCpmDefaultIttSkip, "high_cpm_default_itt_skip", "no default interstitials until a high-CPM one is ready") \
    X(HighCpmGameboardRv, "high_cpm_gameboard_rv", "the board's coin video uses the high-CPM ad unit") \
    X(HighCpmInfiniteRoulette, "high_cpm_infinite_roulette", "the prize wheel has unlimited spins, each for a video") \
    X(HighCpmInterstitials, "high_cpm_interstitials", "interstitials from the high-CPM ad unit") \
    X(HighCpmIttAggressive, "high_cpm_itt_aggressive", "high-CPM interstitials are shown more often") \
    X(HighCpmIttAggressive02, "high_cpm_itt_aggressive_02", "more high-CPM ads: 1 for all, 2 not for new players") \
    X(HighCpmNonWatchers, "high_cpm_non_watchers", "opens the prize wheel to players who hardly watch videos") \
    X(HighCpmRvUi, "high_cpm_rv_ui", "1 to 5: the design of offers for high-CPM videos") \
    X(HighCpmRvUiPayerBonus, "high_cpm_rv_ui_payer_bonus", "like high_cpm_rv_ui, for players who have paid") \
    X(HighCpmRvs, "high_cpm_rvs", "rewarded videos from the high-CPM ad unit") \
    X(HighCpmUiCycle, "high_cpm_ui_cycle", "rotates through the designs of high_cpm_rv_ui") \
    X(HotToPlayBtn, "hot_to_play_btn", "the home screen has a button that shows the rules") \
    X(HowToPlayTutorialDialog01, "how_to_play_tutorial_dialog_01", "a dialog shows the rules to new players") \
    X(IapOfferInCarousel, "iap_offer_in_carousel", "the carousel of the home screen has a card with an offer") \
    X(IapPrizeWheel, "iap_prize_wheel", "1: sells additional spins of the prize wheel") \
    X(IdfaBackgroundPrompt, "idfa_background_prompt", "shows a picture behind the system's tracking prompt") \
    X(IdfaNativePrompt, "idfa_native_prompt", "the dialog before the system's tracking prompt is native") \
    X(IncentivizedFbConnect, "incentivized_fb_connect", "a reward for linking the account with the social network") \
    X(InstantSwap, "instant_swap", "a swap replaces all letters at once") \
    X(InterstitialFrequency03, "interstitial_frequency_03", "1 to 3: interstitial frequency by turns played") \
    X(InterstitialFrequency05, "interstitial_frequency_05", "2: at most one interstitial every two minutes") \
    X(InterstitialFrequency06, "interstitial_frequency_06", "by variant: interstitial cooldown by turns played") \
    X(InterstitialFrequency07, "interstitial_frequency_07", "by variant: interstitial cooldown, none at first") \
    X(InterstitialFrequency09, "interstitial_frequency_09", "by variant: interstitial cooldown by time played") \
    X(InterstitialSkip, "interstitial_skip", "disables interstitials") \
    X(IttCpmAggro01, "itt_cpm_aggro_01", "the interstitial frequency depends on the CPM") \
    X(KeepStreak, "keep_streak", "a lost streak can be kept for coins or a video") \
    X(KeepStreakLastChance, "keep_streak_last_chance", "offers to keep a lost streak again when the match is opened") \
    X(LeagueUiChanges, "league_ui_changes", "the newer league screens") \
    X(LightningMatchBots, "lightning_match_bots", "1: lightning matches are against bots") \
    X(LightningModeOff, "lightning_mode_off", "disables lightning matches") \
    X(LobbyUi01, "lobby_ui_01", "home screen: a paged carousel, and no headings in the list") \
    X(LtoAvatars, "lto_avatars", "sells profile pictures for a limited time") \
    X(LtoPopupFrequency, "lto_popup_frequency", "limited-time offers can replace interstitials") \
    X(ManualMrec01, "manual_mrec_01", "the game, not the ad SDK, reloads medium rectangle ads") \
    X(MatchFeedback, "match_feedback", "shows praise after a good turn") \
    X(MiniFTUEBoard, "mini_ftue_board", "the first match has a tiny board; 2: a normal one follows") \
    X(MrecAds, "mrec_ads", "medium rectangle ads beside the board") \
    X(NativeAds, "native_ads", "1 to 3: positions of native ads in the game's lists") \
    X(NeftaIntegration01, "nefta_integration_01", "an external advisor sets the parameters of ad requests") \
    X(NewPlayerMatches, "new_player_matches", "new players find matches waiting after the tutorial") \
    X(NoItt01, "no_itt_01", "disables interstitials") \
    X(NonHighCpmRoulette, "non_high_cpm_roulette", "opens the wheel without high-CPM videos; 2: unlimited spins") \
    X(OptimizeVideoAdsCpm01, "optimize_video_ads_cpm_01", "shows the loaded ad with the highest CPM") \
    X(PartialFillBoards, "partial_fill_boards", "boards start with some letters filled in") \
    X(PerfectDeal02, "perfect_deal_02", "offers a personalised bundle to payers with few coins") \
    X(PointsMultiClassicMode01, "points_multi_classic_mode_01", "the points multiplier also works in classic matches") \
    X(PointsMultiCoinsForPayers01, "points_multi_coins_for_payers_01", "payers multiply by coins: 1 only, 2 or video") \
    X(PointsMultiplier, "points_multiplier", "a rewarded video multiplies a turn's points") \
    X(PowerupHighcpmRv, "powerup_highcpm_rv", "a high-CPM video refills used-up power-ups") \
    X(PremiumFrames, "premium_frames", "frames for the profile pictures of subscribers") \
    X(QuickHit19, "quick_hit_19", "the home screen offers only a few new matches at a time") \
    X(QuickHit7, "quick_hit_7", "the board's coin video sometimes offers more coins") \
    X(RandomizedFTUELevels, "randomized_ftue_levels_01", "-1: the first boards have a fixed order") \
    X(ReactivatedPlayerMatches, "reactivated_player_matches", "matches waiting for players who return after a week") \
    X(RewardPassNoTimer, "reward_pass_no_timer", "the reward pass does not show its remaining time") \
    X(RewardPassReminder, "reward_pass_reminder", "1: a reminder of the reward pass before its season ends") \
    X(RewardedApp, "rewarded_app", "partner offers that reward playing other games") \
    X(RollButton, "roll_button", "the player presses a button to get new letters") \
    X(RvBeforeTurn, "rv_before_turn", "offers a power-up for a rewarded video before a turn") \
    X(RvBeforeTurnDj, "rv_before_turn_dj", "like rv_before_turn, in the duel journey") \
    X(RvCpmRewardBoost01, "rv_cpm_reward_boost_01", "high-CPM videos reward more coins") \
    X(RvIttCooldown, "rv_itt_cooldown", "no interstitials for two minutes after a rewarded video") \
    X(RvIttPush01, "rv_itt_push_01", "1 and 2: a cooldown for interstitials after a rewarded video") \
    X(SecondChance, "second_chance", "the player can place rejected letters a second time") \
    X(SecondChanceFree, "second_chance_free", "the first use of second_chance is free") \
    X(ShopFreeCoins, "shop_free_coins", "the shop gives free coins every day") \
    X(ShopInTabForever, "shop_in_tab_forever", "the shop always has a tab; the leagues move to a button") \
    X(ShopUxV3, "shop_ux_v3", "1: the shop is one list without tabs") \
    X(ShowTilesFirstTurn, "show_tiles_first_turn", "1 and 2: the first turn shows where letters belong") \
    X(SimilarBotMatch, "similar_bot_match", "the home screen offers bots of the player's strength") \
    X(SkipFacebookInit, "skip_facebook_init", "does not start the social network's SDK") \
    X(SkipLobbyTutorial, "skip_lobby_tutorial", "skips the tutorial of the home screen") \
    X(SkipTutorial, "skip_tutorial", "the tutorial can be skipped; enabled unless set to 0") \
    X(SoloMeta, "solo_meta", "1: monthly progress of solo puzzles; 2: also a streak") \
    X(SoloShop, "solo_shop", "solo puzzles have a separate small shop") \
    X(SoloStreakOnLobby, "solo_streak_on_lobby", "the home screen's row for the daily puzzle shows the streak") \
    X(StarsRating, "stars_rating", "asks for a rating: 0 also before an ad, 1 earlier") \
    X(StarterBundlePricing01, "starter_bundle_pricing_01", "price and discount of the starter bundle") \
    X(StarterBundles, "starter_bundles", "1 to 4: which starter bundle is sold") \
    X(SubNewRewards, "sub_new_rewards", "rewards of a subscription: 1 100 coins, 2 a daily reward") \
    X(SubscriptionOfferVariant01, "subscription_offer_variant_01", "which subscriptions are offered") \
    X(SuperSwap, "super_swap", "the power-up that swaps single letters") \
    X(ThirtyFpsInitial01, "thirty_fps_initial_01", "starts with a lower frame rate to save battery") \
    X(TiredOfAds, "tired_of_ads", "1 to 4: the offer for players who close many ads") \
    X(TurnsRv, "turns_rv", "by variant: number of free turns per day; videos add more") \
    X(TutorialDelayedTimer, "tutorial_delayed_timer", "a new player's first turns start without a timer") \
    X(TutorialLetterHinter, "tutorial_letter_hinter", "shows new players where a letter belongs when they hesitate") \
    X(TutorialProgressMeter, "tutorial_progress_meter", "a progress bar for the tutorial's board") \
    X(UiNewGame, "ui_new_game", "another screen for new matches, with named board sizes") \
    X(UniversalGameConfiguration, "universal_game_configuration", "uses the service's tuning for all players") \
    X(Varav, "varav", "2: the letter challenge has a time limit") \
    X(VaravXpromo, "varav_xpromo", "1: promotes the other game without a reward") \
    X(VeryEasyEarlyBots, "very_easy_early_bots", "the first bots are very easy and pace their turns by the board") \
    X(VeryHardBots, "very_hard_bots", "the duel journey's hard mode has harder bots") \
    X(VipAdInterstitial02, "vip_ad_interstitial_02", "offers a choice of alternatives to an ad") \
    X(VipAdInterstitial03, "vip_ad_interstitial_03", "1: players can replace an ad by a video, not by a bundle") \
    X(VipAdInterstitialFrequencyDev, "vip_ad_interstitial_frequency_dev", "1: always an ad; not in release builds") \
    X(VipIapBundle, "vip_iap_bundle", "1 to 3: the bundle that is offered instead of an ad") \
    X(WelcomeBackPack, "welcome_back_pack", "a bundle for players who return after a week") \
    X(WordlyVariant, "wordly_variant", "2: the word of the day also has a large board") \
    X(WptIteration, "wpt_iteration", "event registration uses the player's average turns per day") \
    X(ZoomTutorialPopup, "zoom_tutorial_popup", "explains that the board can be zoomed")

// Other experiments that the service assigns. The game stores their variants, but nothing depends on them.
#define UNUSED_EXPERIMENT_NAMES(X) \
    X(ActiveMatch, "active_match", "") X(AdIncentAggro01, "ad_incent_aggro_01", "") \
    X(AdsFreeIcon, "ads_free_icon", "") X(AndroidHaptics, "android_haptics", "") \
    X(AutoMatchEnd, "auto_match_end", "") X(BannerHeightAdjustmentAbs, "banner_height_adjustment_abs", "") \
    X(BannerHeightAdjustmentPercent, "banner_height_adjustment_percent", "") X(CoinBundle01b, "coin_bundle_01b", "") \
    X(CollectionEvent002, "collection_event_002", "") X(CollectionEvent003, "collection_event_003", "") \
    X(CollectionEvent004, "collection_event_004", "") X(CollectionEvent005, "collection_event_005", "") \
    X(CollectionEvent006, "collection_event_006", "") X(CollectionEventGems, "collection_event_gems", "") \
    X(CollectionEventIap, "collection_event_iap", "") X(CollectionEventRoulette, "collection_event_roulette", "") \
    X(CrownChestOff, "crown_chest_off", "") X(CustomProfilePic, "custom_profile_pic", "") \
    X(DailyBonusRvLadder, "daily_bonus_rv_ladder", "") X(DailyGoals, "daily_goals", "") \
    X(DailyGoalsDev, "daily_goals_dev", "") X(DevEvent, "dev_event", "") \
    X(DeveloperCheatMenu, "developer_cheat_menu", "") X(DisableWeekendTourney, "disable_weekend_tourney", "") \
    X(DjEngagement01, "dj_engagement_01", "") X(DuelJourney, "duel_journey", "") X(EarlyAdBar, "early_ad_bar", "") \
    X(EarlyMrec01, "early_mrec_01", "") X(EarlyTurnRvDisabled, "early_turn_rv_disabled", "") \
    X(EndMatchButtons, "end_match_buttons", "") X(EndMatchButtons02, "end_match_buttons_02", "") \
    X(ExtendedHaptics01, "extended_haptics_01", "") X(FauxItt, "faux_itt", "") \
    X(FeatureAchievements, "feature_achievements", "") X(FeatureDailyBonus, "feature_daily_bonus", "") \
    X(FeatureFriendsList, "feature_friends_list", "") X(FeatureFriendsListV2, "feature_friends_list_v2", "") \
    X(FeatureIttUnlock, "feature_itt_unlock", "") X(FeatureLeagueBooster, "feature_league_booster", "") \
    X(FeatureLeagues, "feature_leagues", "") X(FeaturePickPrize, "feature_pick_prize", "") \
    X(FeaturePiggyBank, "feature_piggy_bank", "") X(FeatureRewardPass, "feature_reward_pass", "") \
    X(FeatureSeasonalAchievements, "feature_seasonal_achievements", "") \
    X(FeatureSeasonalLeaderboard, "feature_seasonal_leaderboard", "") \
    X(FeatureShopPrizeWheel, "feature_shop_prize_wheel", "") X(FeatureSoloMode, "feature_solo_mode", "") \
    X(FeatureSurvivorMode, "feature_survivor_mode", "") X(FeatureTeams, "feature_teams", "") \
    X(FeatureThemedDaily, "feature_themed_daily", "") X(FeatureWordly, "feature_wordly", "") \
    X(FreeRevealVariant01, "free_reveal_variant_01", "") \
    X(FriendsListLimit, "friends_list_limit", "") X(Ftue02, "ftue_02", "") \
    X(FtueUnlockingFeatures, "ftue_unlocking_features", "") X(GameAdBar, "game_ad_bar", "") \
    X(GoogleLogin, "google_login", "") X(HalloweenBundleTile, "halloween_bundle_tile", "") \
    X(HighCpmInterBeforeTurn, "high_cpm_inter_before_turn", "") X(HighCpmRouletteRv, "high_cpm_roulette_rv", "") \
    X(HighCpmRvUiFreq, "high_cpm_rv_ui_freq", "") X(IapAdFreeTime, "iap_ad_free_time", "") \
    X(IapInitRetry, "iap_init_retry", "") X(IapNoAds, "iap_no_ads", "") X(IapPayerShop, "iap_payer_shop", "") \
    X(IapPayerShopReview, "iap_payer_shop_review", "") X(IapReview, "iap_review", "") \
    X(IncentivizedFbConnectPrompt, "incentivized_fb_connect_prompt", "") \
    X(InfinitePrizeWheel, "infinite_prize_wheel", "") X(InitialCoin01, "initial_coin_01", "") \
    X(InviteFriends, "invite_friends", "") X(IttAggro01, "itt_aggro_01", "") X(KeepStreakRv, "keep_streak_rv", "") \
    X(LevelCreatorService, "level-creator-service", "") X(LiveopsLeagueWeekend01, "liveops_league_weekend_01", "") \
    X(Localization, "localization", "") X(LowCoinsDialog, "low_coins_dialog", "") X(LtPowerup, "lt_powerup", "") \
    X(LtoBundles01, "lto_bundles_01", "") X(LtoSeasonalVariant, "lto_seasonal_variant", "") \
    X(MatchWaitingRv, "match_waiting_rv", "") X(MiniShop, "mini_shop", "") \
    X(NativeAdsUnlock, "native_ads_unlock", "") X(NextMatch3Things, "next_match_3_things", "") \
    X(PlayerMissions2, "player_missions_2", "") X(ProgressionQuest, "progression_quest", "") \
    X(ProgressiveIap, "progressive_iap", "") X(PuCostInc, "pu_cost_inc", "") X(QuickHit3, "quick_hit_3", "") \
    X(RaceMode, "race_mode", "") X(RcTestInt, "rc_test_int", "") \
    X(RejectedPopupFrequency, "rejected_popup_frequency", "") X(RewardPassTuning, "reward_pass_tuning", "") \
    X(SeasonalPrizeWheel, "seasonal_prize_wheel", "") X(SeasonalProgressiveIap, "seasonal_progressive_iap", "") \
    X(SeasonalTest, "seasonal_test", "") X(SeasonalYearly, "seasonal_yearly", "") \
    X(SecondChanceRv, "second_chance_rv", "") X(SecondChanceSkin, "second_chance_skin", "") \
    X(ShopTiles, "shop_tiles", "") X(ShopTilesReview, "shop_tiles_review", "") \
    X(SlimTutorialDialog, "slim_tutorial_dialog", "") X(SoloDifficulty, "solo_difficulty", "") \
    X(SoloEvent, "solo_event", "") X(SoloJourney, "solo_journey", "") X(StarterBundle02, "starter_bundle_02", "") \
    X(StarterPackPresentation01, "starter_pack_presentation_01", "") \
    X(SubscriptionSecondOfferVariant01, "subscription_second_offer_variant_01", "") \
    X(SurvivorLeaderboard, "survivor_leaderboard", "") X(SurvivorLeaderboardFast, "survivor_leaderboard_fast", "") \
    X(SurvivorTuning, "survivor_tuning", "") X(TeamEvents, "team_events", "") \
    X(TestExperiment, "test_experiment", "") X(ThanksgivingBundleTile, "thanksgiving_bundle_tile", "") \
    X(ThreeItemBuyAllLto01, "three_item_buy_all_lto_01", "") X(TravelIapReview, "travel_iap_review", "") \
    X(TrifoldOffer01, "trifold_offer_01", "") X(TutorialInterstitials01, "tutorial_interstitials_01", "") \
    X(UnlockingFeatures01, "unlocking_features_01", "") X(VipAdInterstitial, "vip_ad_interstitial", "") \
    X(VipAdInterstitialFrequency, "vip_ad_interstitial_frequency", "") X(WackyMode, "wacky_mode", "") \
    X(WendlowCrossPromote, "wendlow_cross_promote", "") X(WhaleRv, "whale_rv", "") X(WhaleRvV2, "whale_rv_v2", "") \
    X(WordJumble, "word_jumble", "") X(WordlyStreak, "wordly_streak", "") X(WptLeagues, "wpt_leagues", "")
// clang-format on

namespace game {

/// The name of an experiment. Use the constants in the namespace ExperimentNames, so that a misspelt name does not
/// compile.
struct ExperimentName {
    constexpr ExperimentName() = default;
    constexpr explicit ExperimentName(std::string_view text) : text(text) {}
    constexpr operator std::string_view() const { return text; }
    constexpr bool operator==(std::string_view other) const { return text == other; }

private:
    std::string_view text;
};

namespace ExperimentNames {

#define X(constant, name, effect) inline constexpr ExperimentName constant{name};
EXPERIMENT_NAMES(X)
UNUSED_EXPERIMENT_NAMES(X)
#undef X

#define X(constant, name, effect) constant,
inline constexpr ExperimentName All[] = {EXPERIMENT_NAMES(X) UNUSED_EXPERIMENT_NAMES(X)};
#undef X

} // namespace ExperimentNames

} // namespace game

namespace client {
using game::ExperimentName;
namespace ExperimentNames = game::ExperimentNames;
} // namespace client
