#include "game/MainGame.h"

#include "ads/videos/AppOpenAd.h"
#include "analytics/Stats.h"
#include "app/DeviceServices.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/logging/BugSnagManager.h"
#include "app/logging/LoggingConfigurationManager.h"
#include "app/logging/LogSpooler.h"
#include "app/logging/Trace.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/PlayerPreferencesManager.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/Guid.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/boot/PanicPopup.h"
#include "game/Game.h"
#include "lobby/home/HomePrompts.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/input/Input.h"
#include "platform/input/RecentInput.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Sound.h"
#include "services/identity/UserAccountManager.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/EnterKey.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

#include <malloc.h>

namespace client {

using platform::Devices;
using platform::Engine;
using platform::MainLoop;
using platform::Seconds;
using platform::Task;

namespace {

constexpr Seconds MaxLifeTimeSeconds{561600}; // 6.5 days: after this time, the game restarts
constexpr int MaxTraceException = 5, LowMemoryThresholdMB = 1899;

Seconds RealTime() { return MainLoop::Get().RealTime(); }

void CallFeatures(LifecycleEvent moment) { Engine::Get().Part<Features>().Call(moment); }

/// Saves everything before the game is suspended or quits. The system may end a suspended game without notice.
void SaveEverything() {
    CallFeatures(LifecycleEvent::Suspend); // call these first, because features may change the player's record
    if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->Suspend();
}

void HandleException(const std::string& error) {
    // Static, so that the limit applies to the whole process, even if the game restarts.
    static int exceptionLogCount = 0;
    if (exceptionLogCount++ < MaxTraceException) Trace::Log("Uncaught exception " + error);
}

void HandleLowMemory() {
    const auto facts = Devices::Get().host.Facts();
    const auto heap = mallinfo2(); // the sizes are in bytes
    const int used = int((heap.uordblks + heap.hblkhd) >> 20), reserved = int((heap.arena + heap.hblkhd) >> 20);
    const float usedShare = reserved ? float(used) / float(reserved) : 0;
    logger.Error("Received low memory alert, system memory: {}, graphics memory: {}, heap used: {} of {} ({:.2f})",
                 facts.memoryMB, facts.graphicsMemoryMB, used, reserved, usedShare);
    Stats::Count(StatsAction::low_memory_alert, {{StatsProp::system_memory, facts.memoryMB},
                                                 {StatsProp::graphics_memory, facts.graphicsMemoryMB},
                                                 {StatsProp::runtime_memory_current, used},
                                                 {StatsProp::runtime_memory_max, reserved},
                                                 {StatsProp::runtime_memory_percent_used, usedShare}});
}

/// Sets the frame rate, which is lower if the battery saver is on. On devices with little memory, the battery saver is
/// on by default.
void SetInitialFrameRate() {
    auto& preferences = Devices::Get().store.preferences;
    if (!preferences.HasKey("ConserveBattery"))
        preferences.SetInt("ConserveBattery", MemoryUtils::DeviceMemoryMB() <= LowMemoryThresholdMB);
    SetTargetFrameRate(preferences.GetInt("ConserveBattery") > 0);
}

} // namespace

void MainGame::Describe(platform::Description& d) {
    d.Bind<&MainGame::LoadingScreen, &MainGame::PanicPopup, &MainGame::NewVersionPopup, &MainGame::SessionPanicPopup>();
}

// --- Startup

void MainGame::Begin() {
    Instance = *this;
    SetRestart([this] { Restart(); });
    SetTokenRejectedCallback([this](const std::string& userToken) { OnTokenRejected(userToken); });
    TakePanic(); // clears the error of the previous start
    Devices::Get().host.KeepScreenOn();
    GameState::LoadComplete = GameState::IsRestarting = GameState::DidSeeTurnExpired = false;
    LogSpooler::Init();
    GameState::SessionId = NewGuid();
    GameState::TraceMode = 1;
    Trace::Init();
    GameState::ApplicationStartTime = platform::UtcClock::now();
    Trace::Log("Session Start");
    startTime = RealTime();

    Engine& engine = Engine::Get();
    engine.uncaughtError.Add(*this, &HandleException);
    engine.lowMemory.Add(*this, &HandleLowMemory);
    platform::Input::Get().backPressed.Add(*this, &MainGame::OnBackPressed);
    platform::Input::Get().enterPressed.Add(*this, [this] {
        if (!isPanicked) ConfirmDialogWithEnterKey();
    });
    platform::Input::Get().formCompleted.Add(*this, &SubmitFormWithEnterKey);
    SetInitialFrameRate();
    WrapErrors(Load());
}

Task<void> MainGame::Load() {
    const bool succeeded = co_await LoadingScreen->BeginLoad(false);
    GameState::LoadComplete = true;
    platform::ResetLastInput(); // ignore touches during startup, so that they do not count as actions of the player
    logger.Info("Load sequence completed - successful? {}", succeeded);
    co_await platform::NextFrame(); // if the startup has failed, OnFrame sets `isPanicked` and shows the error
    if (!succeeded || isPanicked) co_return;
    co_await Engine::Get().Part<StartupOptions>().openFirstScene();
    co_await LoadingScreen->WaitForFirstMatch();
}

// --- Every frame

void MainGame::OnFrame() {
    if (Instance != this) return;        // this object is only a preview of the layout in a developer tool
    if (GameState::IsRestarting) return; // the services are already destroyed
    Engine::Get().frameRate = Devices::Get().host.TargetFrameRate();
    fpsTracker.Update();
    PumpServices();
    if (auto report = TakePanic()) {
        isPanicked = true;
        lastPanic = std::move(*report);
    }
    if (isPanicked) {
        if (!IsPopupShowing()) ShowPanic();
        return;
    }
    LoggingConfigurationManager::Update();
    if (std::exchange(doReloadCheck, false)) {
        if (CheckForReloadRequired()) return;
        WrapErrors(TryShowingAppOpenAd());
    }
    if (RealTime() - startTime > MaxLifeTimeSeconds) Restart();
}

void MainGame::PumpServices() {
    Trace::Update();
    if (ServiceLocator::Time) ServiceLocator::Time->Update();
    if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->Update();
    CallFeatures(LifecycleEvent::EveryFrame);
}

void MainGame::OnBackPressed() {
    if (isPanicked) return; // while an error popup is open, only its buttons work
    if (ServiceLocator::UI)
        ServiceLocator::UI->OnEscapePressed();
    else
        Engine::Get().Quit();
}

// --- Errors that stop the game

bool MainGame::IsPopupShowing() const {
    return std::ranges::any_of(std::array{PanicPopup, NewVersionPopup, SessionPanicPopup},
                               [](const auto& popup) { return popup->node->IsActive(); });
}

void MainGame::ShowPanic() {
    if (lastPanic.solution == PanicSolution::Update) {
        Stats::Count(StatsAction::version_update_required);
        return NewVersionPopup->Show(lastPanic);
    }
    if (lastPanic.solution == PanicSolution::Restart)
        Stats::Count(StatsAction::panic, {{StatsProp::message, lastPanic.message}});
    if (!IsHDFull(lastPanic.message)) return PanicPopup->ShowAsError(lastPanic);
    const std::string body = Loc::alize(game::System, "disk_full_body");
    PanicPopup->Show({Loc::alize(game::System, "disk_full_header"), body, body, PanicSolution::Restart});
}

void MainGame::OnStorageSessionInvalidated() { EndSession("second_session_title", "second_session_body"); }

void MainGame::OnTokenRejected(const std::string& userToken) { WrapErrors(EndSessionIfTokenRejected(userToken)); }

Task<void> MainGame::EndSessionIfTokenRejected(std::string userToken) {
    // Wait for pending requests: if the player has changed the password on this device, the answer with the new token
    // may still arrive.
    constexpr Seconds timeout(20);
    const auto isRequestPending = [] { return ServiceLocator::Requests && ServiceLocator::Requests->IsAwaited(); };
    for (const Seconds end = RealTime() + timeout; isRequestPending() && RealTime() < end;)
        co_await platform::EndOfFrame();
    // During startup, IdentifyPlayerDependencyAction handles a rejected token.
    const auto& accounts = ServiceLocator::UserAccountManager;
    if (GameState::LoadComplete && accounts && accounts->Caller().UserSessionToken == userToken)
        EndSession("signed_out_title", "signed_out_body");
}

void MainGame::EndSession(const char* titleKey, const char* bodyKey) {
    if (GameState::IsRestarting || std::exchange(isPanicked, true)) return;
    Stats::Count(StatsAction::forced_restart);
    if (const auto& simulation = ServiceLocator::SimulationManager) {
        simulation->ForceSave(); // saves the progress on this device, since the player may later choose to continue it
        simulation->Panic("the service has ended the session");
    }
    const std::string body =
        Loc::alize(game::General, bodyKey, {{"gameName", std::string(GameConstants::AppDisplayName)}});
    // Hide dialogs that cover the popup, such as the calendar. The player could not close them any more.
    HomePrompts::Get().SwitchOff();
    if (auto* systemDialogs =
            ServiceLocator::UI ? ServiceLocator::UI->Canvases().SystemCanvas->Find("SystemDialogs") : nullptr)
        for (platform::Node* dialog : systemDialogs->Children()) dialog->SetActive(false);
    SessionPanicPopup->Show({Loc::alize(game::General, titleKey), body, body, PanicSolution::Restart});
}

void MainGame::GoToStore() { Devices::Get().systemServices.OpenUrl(std::string(GameConstants::AndroidAppUrl)); }

// --- Suspending and resuming

void MainGame::OnPaused(bool paused) {
    Trace::PauseStatusChanged(paused);
    platform::Sound::Get().SetPaused(paused);
    if (paused) {
        SaveEverything();
        platform::ResetLastInput(); // a touch before the suspension must not count as recent input afterwards
        Stats::Count(StatsAction::application_suspend);
        Devices::Get().store.preferences.Save();
        lastSuspendTime = RealTime();
    } else {
        Stats::Count(StatsAction::application_resume);
        // Check this before anything is saved. A new save would look more recent than the player's progress on another
        // device.
        if (CheckForReloadRequired()) return;
        doReloadCheck = true;
        if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->OnResume();
        CallFeatures(LifecycleEvent::Resume);
    }
}

void MainGame::OnQuitting() {
    Trace::HandleApplicationQuit();
    SaveEverything();
    Devices::Get().store.preferences.Save();
}

bool MainGame::CheckForReloadRequired() {
    if (!lastSuspendTime) return false;
    const Seconds threshold(Environment::SuspendReloadSeconds());
    lastSuspendDuration = RealTime() - *lastSuspendTime;
    const double secondsAway = lastSuspendDuration->count();
    if (*lastSuspendDuration <= threshold) {
        logger.Info("We were suspended for {}s so we will not reload - checked time is {}", secondsAway,
                    threshold.count());
        return false;
    }
    logger.Error("Forcing a reload since the player has been inactive for {} seconds", secondsAway);
    Stats::Count(StatsAction::forced_restart, {{StatsProp::suspended_seconds, secondsAway}});
    Restart();
    return true;
}

platform::DetachedTask<void> MainGame::TryShowingAppOpenAd() {
    using namespace std::chrono_literals;
    if (!GameState::LoadComplete || !lastSuspendDuration || !CanShowAppOpenAd(*lastSuspendDuration)) co_return;
    const platform::Ref<MainLoadingScreen> screen = LoadingScreen;
    WrapErrors(screen->BeginLoad(true));
    co_await platform::Wait(200ms);
    co_await ShowAppOpenAdIfReady(*lastSuspendDuration);
    if (screen) co_await screen->EndFakeLoad(200ms);
}

void MainGame::SimulateSuspension(Seconds length) {
    lastSuspendTime = RealTime() - length;
    doReloadCheck = true;
}

// --- Restarting

void MainGame::Restart() {
    if (std::exchange(GameState::IsRestarting, true)) return;
    logger.Error("Restarting game");
    platform::StopAllTweens();
    CallFeatures(LifecycleEvent::Restart);
    if (ServiceLocator::SimulationManager)
        ServiceLocator::SimulationManager->Suspend(); // writes the save, which the next start loads
    if (ServiceLocator::BugSnag) ServiceLocator::BugSnag->LogBreadCrumb("Forced Restart");
    ServiceLocator::TearDown();
    Engine::Get().Restart();
}

void MainGame::OnDestroyed() {
    SetRestart({});
    SetTokenRejectedCallback({});
    ServiceLocator::TearDown();
}

} // namespace client
