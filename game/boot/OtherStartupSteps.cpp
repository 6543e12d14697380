// The startup steps that have no file of their own.
#include "ads/banner/MainAdBanner.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/AppOpenAd.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/BugSnagManager.h"
#include "app/logging/LoggingConfigurationManager.h"
#include "app/logging/LogSpooler.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/EntityTemplateManager.h"
#include "content/ManifestManager.h"
#include "content/PackedContent.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/boot/StartupSteps.h"
#include "game/MainGame.h"
#include "levels/LevelCreatorManager.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/scene/Engine.h"
#include "progression/session/SessionManager.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "rewarded/progressive_ltv/ProgressiveLtv.h"
#include "services/identity/UserAccountManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/experiments/GlobalExperimentManager.h"
#include "state/Feature.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerLifecycle.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Resources.h"
#include "ui/Features.h"
#include "ui/localization/FontManager.h"
#include "ui/localization/ILocalizationManager.h"

namespace client {

using platform::Task;

namespace {
const platform::Log stepsLog("client.StartupSteps");

game::ApplicationVersion GetAppVersion() {
    return Environment::Current->AppVersion.value_or(game::ApplicationVersion());
}

/// Turns the battery saver on for players in an experiment. Does so only once per device, so that the battery saver
/// stays off if the player turns it off.
void SetExperimentalInitialFPS() {
    auto& preferences = platform::Devices::Get().store.preferences;
    if (preferences.HasKey("ConserveBatteryExperiment") ||
        GetExperimentVariant(ExperimentNames::ThirtyFpsInitial01) <= 0)
        return;
    preferences.SetInt("ConserveBatteryExperiment", 1);
    preferences.SetInt("ConserveBattery", 1);
    SetTargetFrameRate(true);
}

/// Shows an ad if the game has restarted after a long suspension. Does not wait for an ad that is not loaded yet.
Task<void> ShowAdAfterRestart(Task<> networkStarted) {
    const auto suspension = MainGame::GetLastSuspendDuration();
    if (!suspension) co_return;
    co_await networkStarted;
    if (!CanShowAppOpenAd(*suspension)) co_return;
    if (const auto& screen = MainGame::Instance->LoadingScreen) screen->ShowAdLoadingText();
    co_await ShowAppOpenAdIfReady(*suspension);
}

} // namespace

Task<void> BootstrapDependencyAction::Execute() {
    static bool isInitialAppLoad = true; // true only for the first start in this process
    LoggingConfigurationManager::EarlyConfigure();
    if (const auto loaded = Environment::Load(); !loaded) throw std::runtime_error(loaded.error());
    LoggingConfigurationManager::ConfigureLogging();
    ServiceLocator::BugSnag = std::make_shared<BugSnagManager>();
    ServiceLocator::BugSnag->Init();
    ServiceLocator::Bootstrap(platform::Engine::Get().Part<Features>().commands);
    if (std::exchange(isInitialAppLoad, false)) Stats::Count(StatsAction::application_start);
    if (!co_await ServiceLocator::LocalizationManager->EarlyInit(platform::Devices::Get().store.Folder()))
        co_return OnFailed("Failed to early initialize localization manager", PanicSolution::Restart);
    if (!co_await ServiceLocator::Fonts->EarlyInit(ServiceLocator::Preferences->Locale()))
        co_return OnFailed("Failed to early initialize font manager", PanicSolution::Restart);
    OnComplete();
}

Task<void> EngineInitDependencyAction::Execute() {
    if (!platform::Devices::Get().host.IsOnline()) stepsLog.Error("Failed to reach internet during init");
    OnComplete();
    co_return;
}

Task<void> MessagingInitDependencyAction::Execute() {
    platform::MessageHub& messages = platform::Devices::Get().messages;
    messages.SetRegistersItself(false);
    const auto state = co_await messages.Prepare();
    if (state && *state == "Available") co_return OnComplete();
    const std::string message =
        fmt::format("Could not resolve all Firebase dependencies: {}", state ? *state : state.error().message);
    stepsLog.Error("{}", message);
    OnFailed(message, PanicSolution::Restart);
}

Task<void> ManifestLoadDependencyAction::Execute() {
    const Environment& environment = *Environment::Current;
    ServiceLocator::Manifest = std::make_shared<ManifestManager>();
    const bool loaded = co_await ServiceLocator::Manifest->Init(environment.Configuration.value(), GetAppVersion());
    if (!loaded) co_return OnFailed("Failed to load manifest", PanicSolution::Restart);
    OnComplete();
}

Task<void> EntityTemplateInitDependencyAction::Execute() {
    if (!co_await ServiceLocator::GlobalEntityTemplateManager->Init(platform::Devices::Get().store.Folder()))
        co_return OnFailed("Failed to initialize content library", PanicSolution::Restart);
    OnComplete();
}

Task<void> LevelDatabaseInitDependencyAction::Execute() {
    const auto makeRandom = [] { return Random(Random::Shared().Next(std::numeric_limits<int>::max())); };
    ServiceLocator::LevelTemplates = std::make_shared<QuibbletLevelTemplateManager>(
        PackedContentFolder(), platform::Devices::Get().store.Folder(), makeRandom());
    const auto caller = [] {
        const auto& accounts = ServiceLocator::UserAccountManager;
        return accounts ? accounts->Caller() : ServiceCaller();
    };
    ServiceLocator::LevelCreator = std::make_shared<LevelCreatorManager>(caller, makeRandom());
    if (!co_await ServiceLocator::LevelTemplates->Init())
        co_return OnFailed("Failed to load level database!", PanicSolution::Restart);
    OnComplete();
}

Task<void> RemoteConfigurationInitDependencyAction::Execute() {
    ServiceLocator::RemoteConfiguration = std::make_shared<RemoteConfigurationManager>();
    ServiceLocator::RemoteConfiguration->Init(GameState::ProductConfiguration);
    ServiceLocator::GlobalExperimentManager = std::make_shared<GlobalExperimentManager>();
    if (!co_await ServiceLocator::GlobalExperimentManager->Init())
        co_return OnFailed("Failed to initialize global experiment manager", PanicSolution::Restart);
    OnComplete();
}

Task<void> ComplianceInitDependencyAction::Execute() {
    co_await ServiceLocator::Compliance->Init(GetExperimentVariant(game::ExperimentNames::ConsentManagementPlatform) >
                                              0);
    OnComplete();
}

Task<void> AdvertisingInitDependencyAction::Execute() {
    ServiceLocator::Ads = std::make_shared<AdMediationManager>();
    if (!co_await ServiceLocator::Ads->Init()) co_return OnFailed("Ad Mediation Init Failed", PanicSolution::Restart);
    MainAdBanner::Create();
    WrapErrors(ShowAdAfterRestart(ServiceLocator::Ads->WaitUntilStarted()));
    OnComplete();
}

Task<void> LocalizationInitDependencyAction::Execute() {
    if (!co_await ServiceLocator::LocalizationManager->Init())
        co_return OnFailed("Failed to initialize localization", PanicSolution::Restart);
    OnComplete();
}

Task<void> FontsInitDependencyAction::Execute() {
    if (!co_await ServiceLocator::Fonts->Init(ServiceLocator::Preferences->Locale()))
        co_return OnFailed("Failed to initialize fonts", PanicSolution::Restart);
    OnComplete();
}

Task<void> ContentPrepareDependencyAction::Execute() {
    ServiceLocator::Features = std::make_shared<FeatureManager>();
    ServiceLocator::Features->Init(*GameState::Player);
    OnComplete();
    co_return;
}

Task<void> RewardedUserDependencyAction::Execute() {
    co_await StartRewardedPlay();
    co_await Enqueue(game::CreateRewardedInitProgressiveLtvCommand());
    OnComplete();
}

Task<void> FeatureBarInitDependencyAction::Execute() {
    OnComplete();
    co_return;
}

Task<void> EarlyATTDependencyAction::Execute() {
    OnComplete();
    co_return;
}

Task<void> LogPlayerStateDependencyAction::Execute() {
    const bool isNewDay = SessionManager::BeginDay();
    game::CheckForAndCompleteFTUEForOldUsers(*GameState::Player);
    game::CheckForRandomFTUELevels(*GameState::Player);
    // Passes the configuration to the experiments again. The steps before this one may have changed the data that
    // experiments depend on.
    ServiceLocator::RemoteConfiguration->OnPlayerLoaded();
    const auto& remote = *ServiceLocator::RemoteConfiguration;
    ServiceLocator::Analytics->LogTarnwickExperiments(remote.AssignedExperiments());
    ServiceLocator::Analytics->SetSplitTest(remote.GetString("split_test_name"));
    SessionManager::StartSession();
    co_await platform::Engine::Get().Part<Features>().BeginSession(isNewDay);
    SetExperimentalInitialFPS();
    OnComplete();
}

Task<void> InitializeResourcesDependencyAction::Execute() {
    game::AssertAllResourceInitialValues(*GameState::Player, GameTime::Now());
    OnComplete();
    co_return;
}

} // namespace client
