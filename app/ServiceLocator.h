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
class HttpRequestManager;
class ILevelDataManager;
class ILocalizationManager;
class RateAppManager;
class IapManager;
class ISimulationManager;
class ImageCache;
class LTOManager;
class LevelCreatorManager;
class LevelManager;
class LinkManager;
class MOTDManager;
class ManifestManager;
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
class ShopPrizeWheelManager;
class SocialManager;
class SoloJourneyManager;
class SoloModeManager;
class SoundManager;
class StorageManager;
class SurvivorModeManager;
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
class WeekendPointsTourneyManager;
class WordJumbleManager;
class WordlyManager;
class XPromoManager;

[[noreturn]] void ThrowEmptySlot(const char* caller);

/// A pointer to one service. The constructor is defined in the .cpp file to speed up compilation.
template <class T> struct Slot : std::shared_ptr<T> {
    Slot();
    using std::shared_ptr<T>::operator=;
    /// Throws if the slot is empty. The exception ends only the task or callback that has used the slot, not the game.
    T* operator->() const {
        if (!*this) ThrowEmptySlot(__PRETTY_FUNCTION__);
        return this->get();
    }
    T& operator*() const { return *operator->(); }
};

/// One slot for each service. A slot may be empty, so check it before use. Do not keep its value across a restart.
struct ServiceLocator {
    /// Creates the services that the start-up itself needs; called again after each restart.
    static void Bootstrap(std::shared_ptr<const game::CommandTable> commands);
    /// Stops all ads, and disconnects the sound manager from its signals, before the game restarts or ends.
    static void TearDown();
    /// Empties all slots when the program ends, in the reverse order of their definitions in ServiceLocator.cpp.
    static void Clear();

    static Slot<client::GameLeaderboardManager> GameLeaderboard;
    static Slot<client::ShopPrizeWheelManager> ShopPrizeWheel;

    static Slot<client::GameProfileManager> GameProfileManager;
    static Slot<client::UIManager> UI;
    static Slot<client::AssetManager> AssetManager;
    static Slot<client::PlayerPreferencesManager> Preferences;
    static Slot<client::SoundManager> Sound;
    static Slot<client::HttpRequestManager> Requests;
    static Slot<client::BugSnagManager> BugSnag;
    static Slot<client::ISimulationManager> SimulationManager;
    static Slot<client::TimeManager> Time;
    static Slot<client::RateAppManager> RateApp;
    static Slot<client::ImageCache> ImageCache;
    static Slot<client::ILocalizationManager> LocalizationManager;
    static Slot<client::AdjustManager> Adjust;
    static Slot<client::ViewEventBus> ViewEvents;
    static Slot<client::AnalyticsManager> Analytics;
    static Slot<client::AdLadderManager> AdLadders;
    static Slot<client::MOTDManager> MOTDs;
    static Slot<client::FontManager> Fonts;
    static Slot<client::PointsChestManager> PointsChest;
    static Slot<client::PickPrizeManager> PickPrize;
    static Slot<client::ThemedDailyPuzzleManager> ThemedDailyPuzzleManager;
    static Slot<client::FtueUnlockingFeaturesManager> FtueUnlockingFeaturesManager;
    static Slot<client::RewardPassManager> RewardPass;
    static Slot<client::ProgressiveIapManager> ProgressiveIap;
    static Slot<client::ComplianceManager> Compliance;
    static Slot<client::EntityTemplateManager> GlobalEntityTemplateManager;

    static Slot<client::UserAccountManager> UserAccountManager;
    static Slot<client::RemoteConfigurationManager> RemoteConfiguration;
    static Slot<client::StorageManager> StorageManager;
    static Slot<client::ILevelDataManager> LevelData;
    static Slot<client::GlobalExperimentManager> GlobalExperimentManager;
    static Slot<client::UXScriptManager> UXScripts;
    static Slot<client::SocialManager> Social;
    // Managers of social features, for use by screens. They build on the managers in `Social`, such as
    // `Social->Events`, which only send requests and store the responses.
    static Slot<client::GameEventManager> Events;
    static Slot<client::GameChatManager> Chat;
    static Slot<client::GameTeamManager> Teams;
    static Slot<client::GameLeagueManager> Leagues;
    static Slot<client::GameMatchManager> Matches;
    static Slot<client::DeepLinkManager> DeepLinkManager;
    static Slot<client::UniversalGameConfigurationManager> UniversalGameConfiguration;
    static Slot<client::ManifestManager> Manifest;
    static Slot<client::QuibbletLevelTemplateManager> LevelTemplates;
    static Slot<client::FeatureManager> Features;
    static Slot<client::RewardedPlayManager> RewardedPlay;
    static Slot<client::LinkManager> LinkManager;
    static Slot<client::ProductCatalogManager> ProductCatalog;
    static Slot<client::XPromoManager> XPromo;
    static Slot<client::PromoCodeManager> PromotionCodeManager;
    static Slot<client::LevelCreatorManager> LevelCreator;
    static Slot<client::AdMediationManager> Ads;
    static Slot<client::PersonalInviteLinkManager> PersonalInviteLinkManager;
    static Slot<client::AchievementsManager> Achievements;
    static Slot<client::SeasonalAchievementsManager> SeasonalAchievements;
    static Slot<client::IapManager> IapManager;
    static Slot<client::LTOManager> LTO;
    static Slot<client::SoloModeManager> SoloModeManager;
    static Slot<client::DuelJourneyManager> DuelJourney;
    static Slot<client::SoloJourneyManager> SoloJourney;
    static Slot<client::LevelManager> LevelManager;
    static Slot<client::RegeneratingResourceManager> RegeneratingResourceManager;
    static Slot<client::PiggyBankManager> PiggyBank;
    static Slot<client::CosmeticsManager> CosmeticsManager;
    static Slot<client::TravelWorldManager> TravelWorldManager;
    static Slot<client::WordlyManager> WordlyManager;
    static Slot<client::FriendsListManager> FriendsListManager;
    static Slot<client::DailyLoginCalendarManager> DailyLoginCalendarManager;
    static Slot<client::SurvivorModeManager> SurvivorModeManager;
    static Slot<client::DailyBrainChallengeManager> DailyBrainChallenge;
    static Slot<client::WeekendPointsTourneyManager> WeekendPointsTourney;
    static Slot<client::RaceModeManager> RaceMode;
    static Slot<client::VaravManager> Varav;
    static Slot<client::WordJumbleManager> WordJumble;
    static Slot<client::ProgressionQuestManager> ProgressionQuest;
    static Slot<client::TeamEventManager> TeamEventManager;
    static Slot<client::GameStakesManager> GameStakes;
};

} // namespace client
