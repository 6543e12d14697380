#include "app/ServiceLocator.h"

namespace client {

namespace {

std::vector<std::function<void()>>& SlotResetFunctions() {
    static std::vector<std::function<void()>> slots;
    return slots;
}

} // namespace

void ThrowEmptySlot(const char* caller) {
    throw std::logic_error(fmt::format("{} is used before it is created", caller));
}

template <class T> Slot<T>::Slot() {
    SlotResetFunctions().push_back([this] { this->reset(); });
}

void ServiceLocator::Clear() {
    for (const auto& clear : std::views::reverse(SlotResetFunctions())) clear();
}

// ServiceLocator::Clear destroys the managers in the reverse order of these definitions.
Slot<GameLeaderboardManager> ServiceLocator::GameLeaderboard;
Slot<ShopPrizeWheelManager> ServiceLocator::ShopPrizeWheel;
Slot<GameProfileManager> ServiceLocator::GameProfileManager;
Slot<UIManager> ServiceLocator::UI;
Slot<AssetManager> ServiceLocator::AssetManager;
Slot<PlayerPreferencesManager> ServiceLocator::Preferences;
Slot<SoundManager> ServiceLocator::Sound;
Slot<HttpRequestManager> ServiceLocator::Requests;
Slot<BugSnagManager> ServiceLocator::BugSnag;
Slot<ISimulationManager> ServiceLocator::SimulationManager;
Slot<TimeManager> ServiceLocator::Time;
Slot<RateAppManager> ServiceLocator::RateApp;
Slot<ImageCache> ServiceLocator::ImageCache;
Slot<ILocalizationManager> ServiceLocator::LocalizationManager;
Slot<AdjustManager> ServiceLocator::Adjust;
Slot<ViewEventBus> ServiceLocator::ViewEvents;
Slot<AnalyticsManager> ServiceLocator::Analytics;
Slot<AdLadderManager> ServiceLocator::AdLadders;
Slot<MOTDManager> ServiceLocator::MOTDs;
Slot<FontManager> ServiceLocator::Fonts;
Slot<PointsChestManager> ServiceLocator::PointsChest;
Slot<PickPrizeManager> ServiceLocator::PickPrize;
Slot<ThemedDailyPuzzleManager> ServiceLocator::ThemedDailyPuzzleManager;
Slot<FtueUnlockingFeaturesManager> ServiceLocator::FtueUnlockingFeaturesManager;
Slot<RewardPassManager> ServiceLocator::RewardPass;
Slot<ProgressiveIapManager> ServiceLocator::ProgressiveIap;
Slot<ComplianceManager> ServiceLocator::Compliance;
Slot<EntityTemplateManager> ServiceLocator::GlobalEntityTemplateManager;
Slot<UserAccountManager> ServiceLocator::UserAccountManager;
Slot<RemoteConfigurationManager> ServiceLocator::RemoteConfiguration;
Slot<StorageManager> ServiceLocator::StorageManager;
Slot<ILevelDataManager> ServiceLocator::LevelData;
Slot<GlobalExperimentManager> ServiceLocator::GlobalExperimentManager;
Slot<GameEventManager> ServiceLocator::Events;
Slot<UXScriptManager> ServiceLocator::UXScripts;
Slot<DeepLinkManager> ServiceLocator::DeepLinkManager;
Slot<GameChatManager> ServiceLocator::Chat;
Slot<GameTeamManager> ServiceLocator::Teams;
Slot<GameLeagueManager> ServiceLocator::Leagues;
Slot<SocialManager> ServiceLocator::Social;
Slot<UniversalGameConfigurationManager> ServiceLocator::UniversalGameConfiguration;
Slot<ManifestManager> ServiceLocator::Manifest;
Slot<GameMatchManager> ServiceLocator::Matches;
Slot<QuibbletLevelTemplateManager> ServiceLocator::LevelTemplates;
Slot<FeatureManager> ServiceLocator::Features;
Slot<RewardedPlayManager> ServiceLocator::RewardedPlay;
Slot<LinkManager> ServiceLocator::LinkManager;
Slot<ProductCatalogManager> ServiceLocator::ProductCatalog;
Slot<XPromoManager> ServiceLocator::XPromo;
Slot<PromoCodeManager> ServiceLocator::PromotionCodeManager;
Slot<LevelCreatorManager> ServiceLocator::LevelCreator;
Slot<AdMediationManager> ServiceLocator::Ads;
Slot<PersonalInviteLinkManager> ServiceLocator::PersonalInviteLinkManager;
Slot<AchievementsManager> ServiceLocator::Achievements;
Slot<SeasonalAchievementsManager> ServiceLocator::SeasonalAchievements;
Slot<IapManager> ServiceLocator::IapManager;
Slot<LTOManager> ServiceLocator::LTO;
Slot<SoloModeManager> ServiceLocator::SoloModeManager;
Slot<DuelJourneyManager> ServiceLocator::DuelJourney;
Slot<SoloJourneyManager> ServiceLocator::SoloJourney;
Slot<LevelManager> ServiceLocator::LevelManager;
Slot<RegeneratingResourceManager> ServiceLocator::RegeneratingResourceManager;
Slot<PiggyBankManager> ServiceLocator::PiggyBank;
Slot<CosmeticsManager> ServiceLocator::CosmeticsManager;
Slot<TravelWorldManager> ServiceLocator::TravelWorldManager;
Slot<WordlyManager> ServiceLocator::WordlyManager;
Slot<FriendsListManager> ServiceLocator::FriendsListManager;
Slot<DailyLoginCalendarManager> ServiceLocator::DailyLoginCalendarManager;
Slot<SurvivorModeManager> ServiceLocator::SurvivorModeManager;
Slot<DailyBrainChallengeManager> ServiceLocator::DailyBrainChallenge;
Slot<WeekendPointsTourneyManager> ServiceLocator::WeekendPointsTourney;
Slot<RaceModeManager> ServiceLocator::RaceMode;
Slot<VaravManager> ServiceLocator::Varav;
Slot<WordJumbleManager> ServiceLocator::WordJumble;
Slot<ProgressionQuestManager> ServiceLocator::ProgressionQuest;
Slot<TeamEventManager> ServiceLocator::TeamEventManager;
Slot<GameStakesManager> ServiceLocator::GameStakes;

} // namespace client
