#include "game/Game.h"

#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/LoggingConfigurationManager.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/logging/Trace.h"
#include "app/Panic.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/EntityTemplateManager.h"
#include "content/ManifestManager.h"
#include "game/FeatureList.h"
#include "game/MainGame.h"
#include "lobby/home/HomePrompts.h"
#include "platform/core/Log.h"
#include "platform/core/Random.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "rewarded/freecash/Freecash.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/PlayerIcons.h"
#include "ui/Sample.h"
#include "ui/SceneBindings.h"
#include "ui/UIManager.h"

namespace client {

namespace {

/// Destroys all objects of the session. Keeps the DeepLinkManager, since it may hold a link that the player has just
/// opened.
void EndSession() {
    const std::shared_ptr<DeepLinkManager> links = ServiceLocator::DeepLinkManager;
    ServiceLocator::Clear();
    ServiceLocator::DeepLinkManager = links;
    PictureService::Current.reset();
    GameState::Player.reset();
}

/// An engine part whose destructor clears the game's static variables, because they refer to objects of the engine.
struct SessionCleanup {
    ~SessionCleanup() {
        EndSession();
        GameState::GameAccountId = 0;
        ServiceLocator::Clear();
        LogSpooler::CloseStreamIfOpen();
        LogSources::Get() = {};
        Environment::Current.reset();
        platform::SetLogLevel(spdlog::level::info);
        TakePanic();
    }
};

void RegisterLogSources() {
    LogSources& sources = LogSources::Get();
    sources.playerId = [] {
        return GameState::Player ? std::optional<std::int64_t>(GameState::Player->record.id()) : std::nullopt;
    };
    sources.gameAccountId = [] { return GameState::GameAccountId; };
    sources.screenName = [] { return ServiceLocator::Social ? ServiceLocator::Social->Me().ScreenName : ""; };
    sources.manifestVersion = [] {
        return ServiceLocator::Manifest ? ServiceLocator::Manifest->LoadedVersionString() : "";
    };
    sources.contentVersion = [] {
        const auto& templates = ServiceLocator::GlobalEntityTemplateManager;
        return templates ? templates->DataVersionString() : "";
    };
    sources.geoIp = [] { return GameState::GeoIp.value_or(game::GeoIpInformation()); };
    sources.mayIdentify = [] {
        const auto& compliance = ServiceLocator::Compliance;
        return compliance && compliance->CurrentPermission() == ComplianceManager::Permission::Given;
    };
    sources.trace = &Trace::ErrorLog;
}

} // namespace

bool ContinueUpload(platform::Seconds passed) {
    const auto& simulation = ServiceLocator::SimulationManager;
    if (!simulation || !simulation->IsUploading()) return false;
    auto& loop = platform::MainLoop::Get();
    loop.AdvanceSuspended(passed);
    loop.RunReady();
    loop.RunTimers();
    loop.RunEndOfFrame();
    return true;
}

void FinishUpload() {
    using namespace std::chrono_literals;
    for (int i = 0; i < 300 && ContinueUpload(10ms); ++i) std::this_thread::sleep_for(10ms);
}

void StartGame(platform::Engine& engine) {
    engine.Part<SessionCleanup>();
    LoggingConfigurationManager::EarlyConfigure();
    RegisterLogSources();
    engine.Part<Features>() = RegisterFeatures();
    engine.AddBusyCheck([] { return !GameState::LoadComplete; });
    engine.SetStart([] {
        EndSession();
        platform::Node* canvases = platform::Assets::Get().Create("Main");
        if (!canvases) throw std::runtime_error("there is no layout Main to start with");
        platform::Node* bootCanvas = canvases->Get<SceneBindings>()->BootCanvas.Get();
        platform::Assets::Get().Create("UI/Boot/MainGame", bootCanvas)->Get<MainGame>()->Begin();
    });
}

namespace {

/// The function that opens the latest requested sample screen, and whether that screen is open yet.
struct SampleState {
    std::function<void()> open;
    bool isOpen = false;
};

platform::Task<void> ShowSample() {
    auto& sample = platform::Engine::Get().Part<SampleState>();
    ServiceLocator::UI->SetBackground("UI/Looks/Sky");
    sample.open();
    sample.isOpen = true;
    co_return;
}

} // namespace

void OpenSample(platform::Engine& engine, const Sample& sample) {
    game::FeatureHooks::AreTutorialsAndLimitsOff = true;
    engine.Part<HomePrompts>().SwitchOff();
    engine.Part<SampleState>() = {sample.open};
    engine.Part<SampleHookOverrides>() = {};
    Random::Shared() = Random(1); // fixed seed, so that a sample always looks the same
    platform::CosmeticRandom().seed(1);
    const auto prepare = [prepareSample = sample.prepare](game::LivePlayer& player) {
        player.record.set_global_rng_seed(1);
        if (prepareSample) prepareSample(player);
    };
    engine.Part<StartupOptions>() = {prepare, &ShowSample};
    if (MainGame::Instance) RestartGame();
}

bool IsSampleOpen() { return platform::Engine::Get().Part<SampleState>().isOpen; }

platform::Task<void> OpenFirstScene() {
    const auto ui = ServiceLocator::UI;
    ui->SetBackground("UI/Looks/Sky");
    // Grants the reward for opening the partner's page, if the app was closed before the reward was granted.
    co_await FreecashCheck();
    ui->ClearBackground();
    co_await ui->LoadScene(UIManager::HomeScene);
}

} // namespace client
