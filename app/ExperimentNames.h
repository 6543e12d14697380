#pragma once

#include <string_view>

// Every experiment: its constant, its name in the configuration, and its effect. If no variant is given, every variant
// above 0 has the effect. docs/names.md says who sets them.
// clang-format off
#define EXPERIMENT_NAMES(X) \
    X(AchievementsUxChange, "achievements_ux_change", "1: achievements are told loudly") \
    X(AdChainWaterfall, "ad_chain_waterfall", "several occasions for an ad are asked one after another") \
    X(AdFreeBundle01, "ad_free_bundle_01", "1 to 3: the time without ads that is sold between turns") \
    X(AdFreeTimeUp, "ad_free_time_up", "when time without ads ends: 2 offers a subscription, else a pack") \
    X(AdRestrictLowendDevices01, "ad_restrict_lowend_devices_01", "weak devices get fewer kinds of ads") \
    X(AdRetryLinear01, "ad_retry_linear_01", "a failed ad is loaded again in steady steps, not ever later") \
    X(AggressiveDjRedirect01, "aggressive_dj_redirect_01", "by variant: what leads back to the duel journey") \
    X(AppOpenAds, "app_open_ads", "an ad when the game opens") \
    X(ApsRequestBanner, "aps_request_banner", "1: asks for new bids after each view of the ad bar") \
    X(ApsRetryBanner, "aps_retry_banner", "1: asks again for bids for the ad bar that failed") \
    X(ApsRetryItt, "aps_retry_itt", "1: asks again for bids for full-page ads that failed") \
    X(ApsRetryRv, "aps_retry_rv", "1: asks again for bids for videos that failed") \
    X(BannerCloseBtn, "banner_close_btn", "the ad bar has a button that ends ads for good") \
    X(BoardSizeReminder, "board_size_reminder", "1 after 2 large boards, else after 10: tells of the smaller ones") \
    X(BotDifficultyDev, "bot_difficulty_dev", "every computer plays as the test difficulty says") \
    X(BotDifficultyStreak, "bot_difficulty_streak", "computers get harder with each win in a row") \
    X(BotMatchList, "bot_match_list", "the waiting panel offers computers to play") \
    X(BotPlaybackDelay, "bot_playback_delay", "a computer's turn is shown after a while") \
    X(BotsForever, "bots_forever", "every new match is against a computer") \
    X(BotsInTutorialMatch, "bots_in_tutorial_match", "the first opponents look like people") \
    X(ClueFontSizeIncrease, "clue_font_size_increase", "1: clues may be written larger") \
    X(CoinEconomy01, "coin_economy_01", "3: extra time costs more coins") \
    X(CollectionsInfiniteRoulette, "collections_infinite_roulette", "a collection's wheel spins as often as one pays") \
    X(ConsentManagementPlatform, "consent_management_platform", "the consent form comes from a provider") \
    X(CosmeticAvatars, "cosmetic_avatars", "pictures to collect as one's own") \
    X(CosmeticsIapReview, "cosmetics_iap_review", "the packs with looks, for the stores' review") \
    X(CrownsRewardFrequency02, "crowns_reward_frequency_02", "how often a video is offered after a turn") \
    X(CuratedFtueAdditions01, "curated_ftue_additions_01", "what stays hidden on the first boards: 1 much, 2 less") \
    X(CuratedLevelFTUE, "curated_level_ftue_01", "the first boards are made by hand: 1 small, 2 medium, 3 large") \
    X(CycleAdUnits, "cycle_ad_units", "the ad networks' units take turns") \
    X(DailyBrainChallenge, "daily_brain_challenge", "1 and 2: who gets the day's minutes to play") \
    X(DeferAccountSetup, "defer_account_setup", "a name is asked for after the first matches") \
    X(DirectRevealPowerup, "direct_reveal_powerup", "a power-up lays a letter itself") \
    X(DirectRevealPowerup02, "direct_reveal_powerup_02", "the same, in its other place on the bar") \
    X(DjNonPayer, "dj_non_payer", "the journey is easier for who never paid, and a video revives") \
    X(DoneBtnReposition, "done_btn_reposition", "'Done' always stands on the board") \
    X(DoneBtnReposition02, "done_btn_reposition_02", "the same, with a hint where it went") \
    X(DtcPowerUps, "dtc_power_ups", "power-ups show their price in coins") \
    X(DuelJourneyFtue, "duel_journey_ftue", "a first journey of their own for newcomers") \
    X(DuelJourneyHardMode, "duel_journey_hard_mode", "a finished duel journey can be played again, harder") \
    X(EarlyTileStileUnlock, "early_tile_stile_unlock", "looks for tiles open earlier") \
    X(EasyBotMatchInvite, "easy_bot_match_invite", "the first invitation comes from an easy computer") \
    X(EndOfTurnMrec, "end_of_turn_mrec", "a large ad on the waiting panel") \
    X(EndTurnSequence01, "end_turn_sequence_01", "a turn's points are summed before they fly to the score") \
    X(EndTurnV2, "end_turn_v2", "1: the bars of a turn show before the opponent's answer") \
    X(EngagementReward01, "engagement_reward_01", "an event's goal of turns a day in place of crowns after a match") \
    X(FacebookConnectEnabled, "facebook_connect_enabled", "an account can begin at the social network") \
    X(FaqRedesign, "faq_redesign", "settings and profile in their newer look") \
    X(FeatureCosmeticEmojis, "feature_cosmetic_emojis", "2: emojis to collect, with a hint on the board") \
    X(FeatureCosmetics, "feature_cosmetics", "1: looks of tiles are chosen for the whole board") \
    X(FeatureDailyLoginCalendar, "feature_daily_login_calendar", "the calendar: 1 only opens games, 2 has gifts") \
    X(FeatureIncentivizedIdfa, "feature_incentivized_idfa", "a reward for allowing personal ads") \
    X(FeaturePointsChest, "feature_points_chest", "2: the letter chest has its test content") \
    X(FeatureTravelWorld, "feature_travel_world", "2: places of the travel world end") \
    X(FewerCuratedFTUEBoards, "fewer_curated_ftue_boards_01", "two boards made by hand in place of three") \
    X(FirstIap2x, "first_iap_2x", "packs for the first purchase, with twice the content") \
    X(FixMatchGameState, "fix_match_game_state", "damaged letters of a match are mended") \
    X(ForcedPowerupFtue01, "forced_powerup_ftue_01", "lessons for each power-up") \
    X(FrenchCuratedBoards, "french_curated_boards_01", "French newcomers get boards made by hand") \
    X(Ftue, "ftue", "3 and 5: a newcomer's first boards are counted as played") \
    X(FtueDailyGoals, "ftue_daily_goals", "1: a simpler waiting panel") \
    X(FtueDetails, "ftue_details", "finer points of the first days: wheel, piggy bank, ways out") \
    X(FtueEasyBots, "ftue_easy_bots", "a newcomer's first matches are against easy computers") \
    X(FtueFilledMore, "ftue_filled_more", "1: the first boards begin with more letters laid") \
    X(FtueSkip, "ftue_skip", "1: a newcomer may skip his further first boards") \
    X(FtueTweaks01, "ftue_tweaks_01", "a newcomer's home is emptier, videos come before his turns") \
    X(GameFinishedRoulette, "game_finished_roulette", "a spin after some of the first matches") \
    X(GemPersonalizeReminder, "gem_personalize_reminder", "reminds of looks that gems can buy") \
    X(HardMatchMaking01, "hard_match_making_01", "who meets computers on large boards: 1 all, 2 half, 3 nobody") \
    X(HighCpmDefaultIttSkip, "high_cpm_default_itt_skip", "usual ads wait for the one that pays more") \
    X(HighCpmGameboardRv, "high_cpm_gameboard_rv", "the board's coin video comes from the unit that pays more") \
    X(HighCpmInfiniteRoulette, "high_cpm_infinite_roulette", "the wheel spins on, each time for a video") \
    X(HighCpmInterstitials, "high_cpm_interstitials", "full-page ads of the unit that pays more") \
    X(HighCpmIttAggressive, "high_cpm_itt_aggressive", "ads that pay well come more often") \
    X(HighCpmIttAggressive02, "high_cpm_itt_aggressive_02", "1: ads that pay well come more often; 2: for some") \
    X(HighCpmNonWatchers, "high_cpm_non_watchers", "the wheel for who never watches videos") \
    X(HighCpmRvUi, "high_cpm_rv_ui", "1 to 5: the look of offers for videos that pay well") \
    X(HighCpmRvUiPayerBonus, "high_cpm_rv_ui_payer_bonus", "the same for who has paid before") \
    X(HighCpmRvs, "high_cpm_rvs", "videos of the unit that pays more") \
    X(HighCpmUiCycle, "high_cpm_ui_cycle", "the looks of high_cpm_rv_ui take turns") \
    X(HotToPlayBtn, "hot_to_play_btn", "home has a button with the rules") \
    X(HowToPlayTutorialDialog01, "how_to_play_tutorial_dialog_01", "newcomers get the rules in a dialog") \
    X(IapOfferInCarousel, "iap_offer_in_carousel", "home's strip has a card with an offer") \
    X(IapPrizeWheel, "iap_prize_wheel", "1: the wheel's further spins are sold") \
    X(IdfaBackgroundPrompt, "idfa_background_prompt", "a picture lies behind the phone's question about tracking") \
    X(IdfaNativePrompt, "idfa_native_prompt", "the question before the phone's own about tracking is native") \
    X(IncentivizedFbConnect, "incentivized_fb_connect", "a reward for linking the account with the social network") \
    X(InstantSwap, "instant_swap", "a swap takes all letters at once") \
    X(InterstitialFrequency03, "interstitial_frequency_03", "1 to 3: how often full-page ads come, by turns played") \
    X(InterstitialFrequency05, "interstitial_frequency_05", "2: a full-page ad every two minutes at most") \
    X(InterstitialFrequency06, "interstitial_frequency_06", "by variant: the pause between ads, by turns played") \
    X(InterstitialFrequency07, "interstitial_frequency_07", "by variant: pauses between ads, none at first") \
    X(InterstitialFrequency09, "interstitial_frequency_09", "by variant: pauses between ads, by time played") \
    X(InterstitialSkip, "interstitial_skip", "no full-page ads") \
    X(IttCpmAggro01, "itt_cpm_aggro_01", "how often full-page ads come follows what they pay") \
    X(KeepStreak, "keep_streak", "a lost streak can be kept for coins or a video") \
    X(KeepStreakLastChance, "keep_streak_last_chance", "a streak is offered once more before the match is closed") \
    X(LeagueUiChanges, "league_ui_changes", "the league's newer screens") \
    X(LightningMatchBots, "lightning_match_bots", "1: lightning matches are against computers") \
    X(LightningModeOff, "lightning_mode_off", "no lightning matches") \
    X(LobbyUi01, "lobby_ui_01", "home's strip turns in pages, its list has no headings") \
    X(LtoAvatars, "lto_avatars", "pictures that are sold for some days") \
    X(LtoPopupFrequency, "lto_popup_frequency", "limited offers may come in place of full-page ads") \
    X(ManualMrec01, "manual_mrec_01", "the game itself asks for each new rectangle") \
    X(MatchFeedback, "match_feedback", "a word of praise after a good turn") \
    X(MiniFTUEBoard, "mini_ftue_board", "the first match has a tiny board; 2: it leads to a usual one") \
    X(MrecAds, "mrec_ads", "large rectangles beside the board") \
    X(NativeAds, "native_ads", "1 to 3: where ads stand among the game's own rows") \
    X(NeftaIntegration01, "nefta_integration_01", "an adviser chooses what is asked of the ad networks") \
    X(NewPlayerMatches, "new_player_matches", "matches that wait for a newcomer after his lesson") \
    X(NoItt01, "no_itt_01", "no full-page ads") \
    X(NonHighCpmRoulette, "non_high_cpm_roulette", "the wheel is open without videos that pay well; 2: endless") \
    X(OptimizeVideoAdsCpm01, "optimize_video_ads_cpm_01", "of the loaded ads the one that pays most is shown") \
    X(PartialFillBoards, "partial_fill_boards", "boards begin with some letters laid") \
    X(PerfectDeal02, "perfect_deal_02", "where coins are missed, a pack to his measure") \
    X(PointsMultiClassicMode01, "points_multi_classic_mode_01", "points are multiplied in usual matches too") \
    X(PointsMultiCoinsForPayers01, "points_multi_coins_for_payers_01", "payers multiply for coins: 1 only, 2 also") \
    X(PointsMultiplier, "points_multiplier", "a turn's points can be multiplied for a video") \
    X(PowerupHighcpmRv, "powerup_highcpm_rv", "empty power-ups are filled by a video that pays well") \
    X(PremiumFrames, "premium_frames", "frames for subscribers' pictures") \
    X(QuickHit19, "quick_hit_19", "home offers only a few new matches at a time") \
    X(QuickHit7, "quick_hit_7", "the board's coin video rests after a while") \
    X(RandomizedFTUELevels, "randomized_ftue_levels_01", "-1: the first boards come in a fixed order") \
    X(ReactivatedPlayerMatches, "reactivated_player_matches", "matches that wait for who was away for a week") \
    X(RewardPassNoTimer, "reward_pass_no_timer", "the pass does not say when it ends") \
    X(RewardPassReminder, "reward_pass_reminder", "1: reminds of the pass before its season ends") \
    X(RewardedApp, "rewarded_app", "offers of partners that are played for money") \
    X(RollButton, "roll_button", "new letters come when a button is pressed") \
    X(RvBeforeTurn, "rv_before_turn", "a power-up for a video before a turn") \
    X(RvBeforeTurnDj, "rv_before_turn_dj", "the same before a turn of the duel journey") \
    X(RvCpmRewardBoost01, "rv_cpm_reward_boost_01", "videos that pay well bring more coins") \
    X(RvIttCooldown, "rv_itt_cooldown", "full-page ads rest after a video") \
    X(RvIttPush01, "rv_itt_push_01", "1 and 2: no full-page ad for a while after a video") \
    X(SecondChance, "second_chance", "letters that do not fit can be laid once more") \
    X(SecondChanceFree, "second_chance_free", "the first second chance costs nothing") \
    X(ShopFreeCoins, "shop_free_coins", "the shop has free coins each day") \
    X(ShopInTabForever, "shop_in_tab_forever", "the shop keeps its tab, the leagues have a button") \
    X(ShopUxV3, "shop_ux_v3", "1: the shop is one list without tabs") \
    X(ShowTilesFirstTurn, "show_tiles_first_turn", "1 and 2: the first turn shows where letters go") \
    X(SimilarBotMatch, "similar_bot_match", "home offers computers about as strong as he is") \
    X(SkipFacebookInit, "skip_facebook_init", "the social network is not started") \
    X(SkipLobbyTutorial, "skip_lobby_tutorial", "no lesson at home") \
    X(SkipTutorial, "skip_tutorial", "the lesson can be skipped; on unless it is set to 0") \
    X(SoloMeta, "solo_meta", "1: the month of solo puzzles; 2: with its streak") \
    X(SoloShop, "solo_shop", "solo puzzles have a small shop of their own") \
    X(SoloStreakOnLobby, "solo_streak_on_lobby", "home's row of the puzzle of the day shows the streak") \
    X(StarsRating, "stars_rating", "0: may ask before an ad how he likes the game; 1: asks early") \
    X(StarterBundlePricing01, "starter_bundle_pricing_01", "the starter pack's price and discount") \
    X(StarterBundles, "starter_bundles", "1 to 4: which starter pack is sold") \
    X(SubNewRewards, "sub_new_rewards", "what a subscription brings: 1 100 coins, 2 something each day") \
    X(SubscriptionOfferVariant01, "subscription_offer_variant_01", "which subscriptions are offered") \
    X(SuperSwap, "super_swap", "the power-up that swaps single letters") \
    X(ThirtyFpsInitial01, "thirty_fps_initial_01", "fewer frames a second from the start, to save battery") \
    X(TiredOfAds, "tired_of_ads", "1 to 4: what who closes many ads is offered") \
    X(TurnsRv, "turns_rv", "by variant: so many free turns a day, more for a video") \
    X(TutorialDelayedTimer, "tutorial_delayed_timer", "a newcomer's first turns begin without a clock") \
    X(TutorialLetterHinter, "tutorial_letter_hinter", "newcomers are shown a letter when they wait") \
    X(TutorialProgressMeter, "tutorial_progress_meter", "a bar shows how much of the lesson's board is full") \
    X(UiNewGame, "ui_new_game", "another screen for new matches, which names sizes") \
    X(UniversalGameConfiguration, "universal_game_configuration", "numbers that the service sets for all count") \
    X(Varav, "varav", "2: the letter challenge has a clock") \
    X(VaravXpromo, "varav_xpromo", "1: the other game is shown without a gift") \
    X(VeryEasyEarlyBots, "very_easy_early_bots", "the first computers play very easily, then ease off") \
    X(VeryHardBots, "very_hard_bots", "the journey's hard mode has harder computers") \
    X(VipAdInterstitial02, "vip_ad_interstitial_02", "offers a choice in place of an ad") \
    X(VipAdInterstitial03, "vip_ad_interstitial_03", "1: the video that replaces an ad comes without a pack") \
    X(VipAdInterstitialFrequencyDev, "vip_ad_interstitial_frequency_dev", "1: an ad at each occasion; no release") \
    X(VipIapBundle, "vip_iap_bundle", "1 to 3: the pack that is offered in place of an ad") \
    X(WelcomeBackPack, "welcome_back_pack", "a pack for who comes back after a week") \
    X(WordlyVariant, "wordly_variant", "2: the word of the day has a large board as well") \
    X(WptIteration, "wpt_iteration", "events register with his usual turns a day") \
    X(ZoomTutorialPopup, "zoom_tutorial_popup", "tells that the board can be made larger")

// Experiments that the service also assigns. The game stores their variants but does not use them yet.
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
    X(FreeRevealVariant01, "free_reveal_variant_01", "") X(Freecash, "freecash", "") \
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

/// The name of an experiment. Use the constants, so that a misspelt name does not compile; construct one only for names
/// that come from data.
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
