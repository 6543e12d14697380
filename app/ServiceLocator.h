#pragma once

#include <memory>

namespace game {
class CommandTable;
}

namespace client {

class AchievementsManager;
class AdLadderManager;
class AdMediationManager;
class AdjustManager;
class AdminManager;
class AnalyticsManager;
class AssetManager;
class BugSnagManager;
class ComplianceManager;
class CosmeticsManager;
class DailyBrainChallengeManager;
class DailyLoginCalendarManager;
class DeepLinkManager;
class DuelJourneyManager;
class EntityTemplateManager;
class FeatureManager;
class FontManager;
class FriendsListManager;
class FtueUnlockingFeaturesManager;
class GameChatManager;
class GameEventManager;
class GameLeaderboardManager;
class GameLeagueManager;
class GameMatchManager;
class GameProfileManager;
class GameStakesManager;
class GameTeamManager;
class GlobalExperimentManager;
class HapticsManager;
class HttpRequestManager;
class ILevelDataManager;
class ILocalizationManager;
class RateAppManager;
class IS3Manager;
class ISimulationManager;
class ImageCache;
class LTOManager;
class LevelCreatorManager;
class LevelManager;
class LinkManager;
class LocalNotifManager;
class MOTDManager;
class ManifestManager;
class MessagingApp;
class PersonalInviteLinkManager;
class PickPrizeManager;
class PiggyBankManager;
class PlayerPreferencesManager;
class PointsChestManager;
class ProductCatalogManager;
class ProgressionQuestManager;
class ProgressiveIapManager;
class PromoCodeManager;
class QuibbletLevelTemplateManager;
class RaceModeManager;
class RegeneratingResourceManager;
class RemoteConfigurationManager;
class RewardPassManager;
class RewardedPlayManager;
class SeasonalAchievementsManager;
class ShopManager;
class ShopPrizeWheelManager;
class SocialManager;
class SoloJourneyManager;
class SoloModeManager;
class SoundManager;
class StorageManager;
class SurvivorModeManager;
class TaskManager;
class TeamEventManager;
class ThemedDailyPuzzleManager;
class TimeManager;
class TravelWorldManager;
class UIManager;
class UXScriptManager;
class UniversalGameConfigurationManager;
class UserAccountManager;
class VaravManager;
class ViewEventBus;
class WackyModeManager;
class WeekendPointsTourneyManager;
class WordJumbleManager;
class WordlyManager;
class XPromoManager;

/// Holds one service. Behaves as the pointer that it is.
template <class T> struct Slot : std::shared_ptr<T> {
    Slot();
    using std::shared_ptr<T>::operator=;
};

/// One slot per service, filled while the game starts. A slot is empty until its step has run, so every reader tests
/// it; nobody keeps a slot's value over a restart. Types are only named here, so that including this costs nothing.
struct ServiceLocator {
    /// Makes the services that the whole start-up counts on. Each start makes new ones.
    static void Bootstrap(std::shared_ptr<const game::CommandTable> commands);
    /// Before the game starts anew: ends what would go on by itself. Only the slot of the advertisements is empty then.
    static void TearDown();
    /// Empties every slot, the latest first: when the program ends.
    static void Clear() {
        for (const auto& clear : std::views::reverse(AllSlots())) clear();
    }

    // Here from the beginning.
    static inline Slot<client::GameLeaderboardManager> GameLeaderboard;
    static inline Slot<client::ShopPrizeWheelManager> ShopPrizeWheel;
    static inline Slot<client::AdminManager> Admin;

    // Made by the bootstrap step (some are replaced later).
    static inline Slot<client::GameProfileManager> GameProfileManager;
    static inline Slot<client::UIManager> UI;
    static inline Slot<client::AssetManager> AssetManager;
    static inline Slot<client::PlayerPreferencesManager> Preferences;
    static inline Slot<client::SoundManager> Sound;
    static inline Slot<client::HttpRequestManager> Requests;
    static inline Slot<client::BugSnagManager> BugSnag;
    static inline Slot<client::HapticsManager> Haptics;
    static inline Slot<client::ISimulationManager> SimulationManager;
    static inline Slot<client::TimeManager> Time;
    static inline Slot<client::RateAppManager> RateApp;
    static inline Slot<client::ImageCache> ImageCache;
    static inline Slot<client::ILocalizationManager> LocalizationManager;
    static inline Slot<client::AdjustManager> Adjust;
    static inline Slot<client::ViewEventBus> ViewEvents;
    static inline Slot<client::AnalyticsManager> Analytics;
    static inline Slot<client::AdLadderManager> AdLadders;
    static inline Slot<client::MOTDManager> MOTDs;
    static inline Slot<client::FontManager> Fonts;
    static inline Slot<client::PointsChestManager> PointsChest;
    static inline Slot<client::PickPrizeManager> PickPrize;
    static inline Slot<client::ThemedDailyPuzzleManager> ThemedDailyPuzzleManager;
    static inline Slot<client::FtueUnlockingFeaturesManager> FtueUnlockingFeaturesManager;
    static inline Slot<client::RewardPassManager> RewardPass;
    static inline Slot<client::ProgressiveIapManager> ProgressiveIap;
    static inline Slot<client::ComplianceManager> Compliance;
    static inline Slot<client::EntityTemplateManager> GlobalEntityTemplateManager;
    static inline Slot<client::IS3Manager> S3Manager;
    static inline Slot<client::ShopManager> ShopManager;

    // Made by later steps of the start-up.
    static inline Slot<client::MessagingApp> Firebase;
    static inline Slot<client::UserAccountManager> UserAccountManager;
    static inline Slot<client::RemoteConfigurationManager> RemoteConfiguration;
    static inline Slot<client::StorageManager> StorageManager;
    static inline Slot<client::ILevelDataManager> LevelData;
    static inline Slot<client::GlobalExperimentManager> GlobalExperimentManager;
    static inline Slot<client::GameEventManager> Events;
    static inline Slot<client::UXScriptManager> UXScripts;
    static inline Slot<client::DeepLinkManager> DeepLinkManager;
    static inline Slot<client::GameChatManager> Chat;
    static inline Slot<client::GameTeamManager> Teams;
    static inline Slot<client::GameLeagueManager> Leagues;
    static inline Slot<client::SocialManager> Social;
    static inline Slot<client::UniversalGameConfigurationManager> UniversalGameConfiguration;
    static inline Slot<client::ManifestManager> Manifest;
    static inline Slot<client::GameMatchManager> Matches;
    static inline Slot<client::QuibbletLevelTemplateManager> LevelTemplates;
    static inline Slot<client::FeatureManager> Features;
    static inline Slot<client::RewardedPlayManager> RewardedPlay;
    static inline Slot<client::LocalNotifManager> LocalNotifs;
    static inline Slot<client::LinkManager> LinkManager;
    static inline Slot<client::ProductCatalogManager> ProductCatalog;
    static inline Slot<client::XPromoManager> XPromo;
    static inline Slot<client::PromoCodeManager> PromotionCodeManager;
    static inline Slot<client::LevelCreatorManager> LevelCreator;
    static inline Slot<client::AdMediationManager> Ads;
    static inline Slot<client::PersonalInviteLinkManager> PersonalInviteLinkManager;
    static inline Slot<client::AchievementsManager> Achievements;
    static inline Slot<client::SeasonalAchievementsManager> SeasonalAchievements;
    static inline Slot<client::LTOManager> LTO;
    static inline Slot<client::SoloModeManager> SoloModeManager;
    static inline Slot<client::DuelJourneyManager> DuelJourney;
    static inline Slot<client::SoloJourneyManager> SoloJourney;
    static inline Slot<client::LevelManager> LevelManager;
    static inline Slot<client::RegeneratingResourceManager> RegeneratingResourceManager;
    static inline Slot<client::PiggyBankManager> PiggyBank;
    static inline Slot<client::CosmeticsManager> CosmeticsManager;
    static inline Slot<client::TravelWorldManager> TravelWorldManager;
    static inline Slot<client::WordlyManager> WordlyManager;
    static inline Slot<client::FriendsListManager> FriendsListManager;
    static inline Slot<client::DailyLoginCalendarManager> DailyLoginCalendarManager;
    static inline Slot<client::SurvivorModeManager> SurvivorModeManager;
    static inline Slot<client::DailyBrainChallengeManager> DailyBrainChallenge;
    static inline Slot<client::WeekendPointsTourneyManager> WeekendPointsTourney;
    static inline Slot<client::WackyModeManager> WackyMode;
    static inline Slot<client::RaceModeManager> RaceMode;
    static inline Slot<client::VaravManager> Varav;
    static inline Slot<client::WordJumbleManager> WordJumble;
    static inline Slot<client::ProgressionQuestManager> ProgressionQuest;
    static inline Slot<client::TaskManager> Task;
    static inline Slot<client::TeamEventManager> TeamEventManager;
    static inline Slot<client::GameStakesManager> GameStakes;

private:
    template <class T> friend struct Slot;
    static std::vector<std::function<void()>>& AllSlots() {
        static std::vector<std::function<void()>> slots;
        return slots;
    }
};

template <class T> Slot<T>::Slot() {
    ServiceLocator::AllSlots().push_back([this] { this->reset(); });
}

} // namespace client
