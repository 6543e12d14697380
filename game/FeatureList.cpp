#include "game/FeatureList.h"

#include "ads/banner/MainAdBanner.h"
#include "ads/ladder/AdLadder.h"
#include "ads/native/NativeAdView.h"
#include "ads/offers/AdOffers.h"
#include "ads/offers/TrackingPrompts.h"
#include "ads/planner/InterstitialPlanner.h"
#include "ads/videos/RewardedVideo.h"
#include "cosmetics/Cosmetics.h"
#include "economy/daily_bonus/DailyBonusHUDButton.h"
#include "economy/Economy.h"
#include "economy/limited_offers/LTOManager.h"
#include "economy/offers/Offers.h"
#include "economy/pick_prize/PickPrizeManager.h"
#include "economy/piggy_bank/PiggyBankManager.h"
#include "economy/points_chest/PointsChestManager.h"
#include "economy/progressive/ProgressiveIapManager.h"
#include "economy/promo_codes/PromotionCodes.h"
#include "economy/scratch_card/ScratchCardDialog.h"
#include "economy/shop/Shop.h"
#include "economy/store/Store.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "game/boot/Boot.h"
#include "lobby/events/EventsTab.h"
#include "lobby/feature_unlock/FtueUnlockingFeaturesManager.h"
#include "lobby/help/Help.h"
#include "lobby/home/CurrentActivity.h"
#include "lobby/home/Home.h"
#include "lobby/invite/FirstTimeInviteDialog.h"
#include "lobby/invite/InstallAttributionDialog.h"
#include "lobby/invite/InviteFriend.h"
#include "lobby/links/DeepLinkManager.h"
#include "lobby/login_calendar/DailyLoginCalendarManager.h"
#include "lobby/motd/MOTDManager.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "lobby/promotions/XPromoManager.h"
#include "lobby/prompts/PendingReward.h"
#include "lobby/rate_app/RateAppManager.h"
#include "lobby/settings/SettingsDialog.h"
#include "lobby/welcome_back/WelcomeBackPackDialog.h"
#include "match/Board.h"
#include "match/lifecycle/Matches.h"
#include "match/lobby/MatchScreens.h"
#include "modes/brain_challenge/DailyBrainChallengeManager.h"
#include "modes/collections/Collections.h"
#include "modes/duel_journey/DuelJourney.h"
#include "modes/events/DraftEvents.h"
#include "modes/events/GameEventManager.h"
#include "modes/leagues/Leagues.h"
#include "modes/leagues/SeasonPrizes.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "modes/race/RaceModeManager.h"
#include "modes/solo/Solo.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "modes/themed_daily/ThemedDailyPuzzleManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "modes/travel_world/TravelWorldDialogs.h"
#include "modes/wacky/WackyModeGame.h"
#include "modes/word_jumble/WordJumbleManager.h"
#include "modes/wordly/WordlyManager.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements_page/AchievementsPage.h"
#include "progression/daily_goals/DailyGoals.h"
#include "progression/missions/PlayerMissions.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "progression/seasons/SeasonalAchievementsManager.h"
#include "progression/session/SessionManager.h"
#include "progression/tasks/DecorationScene.h"
#include "progression/trophy_room/TrophyRoom.h"
#include "progression/word_levels/LevelDataManager.h"
#include "rewarded/freecash/FreecashSignUpDialog.h"
#include "rewarded/offers/RewardedOffersPage.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "services/reporting/Reporting.h"
#include "services/social/PictureReports.h"
#include "services/social/PushNotificationManager.h"
#include "social/account/Accounts.h"
#include "social/chat/Chat.h"
#include "social/friends/Friends.h"
#include "social/profile/Profiles.h"
#include "social/ranking/Leaderboards.h"
#include "social/teams/HelpRewards.h"
#include "social/teams/Teams.h"
#include "state/EngagementMods.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ForeignGameState.h"
#include "state/Grants.h"
#include "state/Levels.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "state/Rewards.h"
#include "tutorial/Tutorial.h"
#include "ui/DeveloperHook.h"
#include "ui/keyboard/WordlyKeyboard.h"
#include "ui/localization/Localization.h"
#include "ui/places/ForcedPresentations.h"
#include "ui/UI.h"

namespace client {

Features RegisterFeatures() {
    Features features;
    // The order matters, since the managers of the features are created in the order of registration.
    game::AddDummyCommand(*features.commands);
    game::AddEngagementModCommands(*features.commands);
    game::AddExperimentCommands(*features.commands);
    game::AddFeatureCommands(*features.commands);
    game::AddFlagCommands(*features.commands);
    game::AddForcedPresentationCommands(*features.commands);
    game::AddForeignGameStateCommands(*features.commands);
    game::AddGrantCommands(*features.commands);
    game::AddLevelCommands(*features.commands);
    game::AddPictureReportCommands(*features.commands);
    game::AddResourceCommands(*features.commands);
    game::AddResourceConversionCommands(*features.commands);
    game::AddRewardCommands(*features.commands);
    game::AddSeasonPrizeCommands(*features.commands);
    RegisterAccounts(features);
    RegisterAchievements(features);
    RegisterAchievementsPage(features);
    RegisterAdLadder(features);
    RegisterAdOffers(features);
    RegisterBanner(features);
    RegisterBoot(features);
    RegisterBoard(features);
    RegisterBrainChallenge(features);
    RegisterCollections(features);
    RegisterChat(features);
    RegisterCosmetics(features);
    RegisterDecoration(features);
    RegisterDailyGoals(features);
    RegisterDailyBonuses(features);
    RegisterDeepLinks(features);
    RegisterDuelJourney(features);
    RegisterEconomy(features);
    RegisterDraftEvents(features);
    RegisterEvents(features);
    RegisterFeatureUnlocks(features);
    RegisterFreecash(features);
    RegisterFriends(features);
    RegisterGameEvents(features);
    RegisterGoals(features);
    RegisterHelp(features);
    RegisterHelpRewards(features);
    RegisterHome(features);
    RegisterInstallAttribution(features);
    RegisterInvitations(features);
    RegisterInviteFriend(features);
    RegisterInviteLinks(features);
    RegisterKeyboard(features);
    RegisterLeaderboards(features);
    RegisterLeagues(features);
    RegisterLetterChallenge(features);
    RegisterLimitedOffers(features);
    RegisterLocalization(features);
    RegisterLoginCalendar(features);
    RegisterMOTD(features);
    RegisterMatches(features);
    RegisterMatchScreens(features);
    RegisterMissions(features);
    RegisterTrackingPrompts(features);
    RegisterTravelWorld(features);
    RegisterTutorial(features);
    RegisterRaceMode(features);
    RegisterRateApp(features);
    RegisterNotificationPrompt(features);
    RegisterNativeAds(features);
    RegisterOffers(features);
    RegisterPendingRewards(features);
    RegisterCurrentActivity(features);
    RegisterPickPrize(features);
    RegisterPiggyBank(features);
    RegisterPlanner(features);
    RegisterPointsChest(features);
    RegisterPrizeWheels(features);
    RegisterRewardPass(features);
    RegisterProgressionQuest(features);
    RegisterProfiles(features);
    RegisterProgressiveOffer(features);
    RegisterPromotionCodes(features);
    RegisterPromotions(features);
    RegisterPushNotifications(features);
    RegisterReporting(features);
    RegisterSeasons(features);
    RegisterRewardedOffers(features);
    RegisterRewardedPlay(features);
    RegisterScratchCard(features);
    RegisterSession(features);
    RegisterSettings(features);
    RegisterShop(features);
    RegisterSolo(features);
    RegisterStore(features);
    RegisterSubscriptions(features);
    RegisterSurvivorMode(features);
    RegisterTeams(features);
    RegisterThemedDaily(features);
    RegisterUI(features);
    RegisterWeekendTourney(features);
    RegisterWelcomeBackPack(features);
    RegisterTrophyRoom(features);
    RegisterVideos(features);
    RegisterWackyMode(features);
    RegisterWordJumble(features);
    RegisterWordLevels(features);
    RegisterWordly(features);
    if (DeveloperHook::Register) DeveloperHook::Register(features);
    return features;
}

} // namespace client
