#include "game/boot/OfflinePlay.h"

#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceAccess.h"
#include "app/net/ServiceClient.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/boot/LocalIdentity.h"
#include "lobby/home/LobbyScene.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Text.h"
#include "platform/net/HttpClient.h"
#include "platform/scene/Engine.h"
#include "services/discovery/ProductCatalogManager.h"
#include "services/storage/CloudSaves.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using platform::Seconds;

namespace {

// --- Timeouts for the service during startup

/// How long start-up waits for the service by default, before the game continues offline.
constexpr Seconds defaultTimeout(3);
/// The timeout of a restart that tries to reconnect.
constexpr Seconds retryTimeout(10);
/// The timeout for players who cannot continue without the service, and for loading screens after startup. Starts again
/// whenever data arrives.
constexpr Seconds stallTimeout(20);

struct ServiceTimeout {
    Seconds duration{defaultTimeout}, elapsed{};
    bool restartsWithData = false;
    int progressCount = 0;
};
ServiceTimeout serviceTimeout;
bool usesRetryTimeout = false;
bool isRestartingOffline = false;

void EnforceTimeout() {
    const auto& requests = ServiceLocator::Requests;
    if (!requests) return;
    if (GameState::LoadComplete && !LoadingScreen::IsShowingAndVisible()) {
        if (!requests->AcceptsRequests()) requests->SetAcceptsRequests(true);
        // Startup is over. Sets the timeout for the next time that the player has to wait behind a loading screen.
        serviceTimeout = {.duration = stallTimeout, .restartsWithData = true};
        return;
    }
    const int progressCount = platform::HttpClient::Get().ProgressCount();
    if (serviceTimeout.restartsWithData && std::exchange(serviceTimeout.progressCount, progressCount) != progressCount)
        serviceTimeout.elapsed = {};
    if (requests->IsAwaited()) serviceTimeout.elapsed += platform::MainLoop::Get().FrameDelta();
    if (serviceTimeout.elapsed < serviceTimeout.duration || !requests->AcceptsRequests()) return;
    logger.Warn("The service has not responded in time");
    requests->SetAcceptsRequests(false);
}

// --- Reconnecting to the service

/// Minimum time between two restarts of the game that try to reconnect to the service.
constexpr Seconds reconnectInterval(600);
/// When the service is reachable again, the game waits until the home screen is visible without a dialog, and then
/// restarts. If the wait takes longer than this, the game does not restart.
constexpr Seconds maxWaitForHome(120);
struct ReconnectState {
    std::optional<Seconds> lastAttempt;
};

bool IsHomeInFront() {
    const auto& ui = ServiceLocator::UI; // null during a restart
    const auto* scene = ui ? dynamic_cast<const LobbyScene*>(ui->ActiveScene()) : nullptr;
    return scene && scene->IsAtHome() && !ui->IsDialogOpen() && !IsPurchaseRunning() &&
           !HomeEntries::Get().isTutorialRunning();
}

/// Restarts the game if the service is reachable again, but only while the home screen is visible without a dialog.
platform::Task<void> ReconnectToService() {
    static bool isReconnecting = false;
    const auto now = platform::MainLoop::Get().RealTime();
    const ReentrancyGuard guard(isReconnecting);
    auto& reconnectState = platform::Engine::Get().Part<ReconnectState>();
    if (!guard || (reconnectState.lastAttempt && now - *reconnectState.lastAttempt < reconnectInterval)) co_return;
    const auto response = co_await ProductCatalogManager::RequestDiscovery(UnreachableHost(), GameConstants::AppId);
    if (!response || !response->app_details().has_app_configuration()) co_return;
    const Seconds end = platform::MainLoop::Get().RealTime() + maxWaitForHome;
    const auto isExpired = [end] { return UnreachableHost().empty() || platform::MainLoop::Get().RealTime() > end; };
    while (!isExpired() && !IsHomeInFront()) co_await platform::EndOfFrame();
    if (isExpired()) co_return;
    reconnectState.lastAttempt = now;
    usesRetryTimeout = true; // selects the longer timeout, because the service may be slow
    RestartGame();
}

void ReconnectIfOffline() {
    // If the service rejects this copy of the game because of an old key, reconnecting would only restart the game
    // again and again.
    if (!UnreachableHost().empty() && GameState::LoadComplete && !IsCopyOutdated()) WrapErrors(ReconnectToService());
}

/// Tells the player that the service has lost the account and created a new one.
platform::Task<bool> AnnounceNewAccount(HomeArrival) {
    platform::Preferences& preferences = platform::Devices::Get().store.preferences;
    if (ApiHost().empty() || !preferences.HasKey(lostAccountKey)) co_return false;
    co_await AlertDialog::Display(Loc::alize(game::System, "new_account_header"),
                                  Loc::alize(game::System, "new_account_body"));
    preferences.DeleteKey(lostAccountKey);
    preferences.Save();
    co_return true;
}

/// A row above the match list. It explains that matches with other players are missing offline, or that the service
/// does not accept the player's saves.
class OfflineRow : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Bind<&OfflineRow::title, &OfflineRow::body, &OfflineRow::OnRetryClicked>();
    }
    static bool ShouldShow() { return IsServiceUnreachable() || AreSavesRefused(GameTime::Now()); }

private:
    static bool IsServiceUnreachable() { return !UnreachableHost().empty(); }
    void OnEnabled() override {
        title->SetText(Loc::alize(IsServiceUnreachable() ? "offline_row" : "unsaved_row"));
        body->SetText(Loc::alize(!IsServiceUnreachable() ? "unsaved_row_body"
                                 : IsCopyOutdated()      ? "offline_row_new_copy"
                                                         : "offline_row_body"));
    }
    void OnRetryClicked() {
        if (!IsServiceUnreachable()) return WrapErrors(RetryUpload());
        usesRetryTimeout = true;
        RestartGame();
    }
    static platform::Task<void> RetryUpload() {
        ServiceLocator::SimulationManager->ForceSave();
        while (ServiceLocator::SimulationManager->IsUploading()) co_await platform::EndOfFrame();
        HomeEntries::Get().changed();
        if (AreSavesRefused(GameTime::Now()))
            co_await AlertDialog::DisplayFailure(Loc::alize("unsaved_row"), Loc::alize("unsaved_row_body"));
    }

    platform::Ref<platform::Text> title, body;
};

} // namespace

bool CanPlayOffline() {
    const std::int64_t player = FindLocalPlayer();
    return player ? HasSave(player) : IsCopyOutdated();
}

void ResetServiceConnection() {
    SetOffline(false);
    RecordServiceStatus(0);
    if (std::exchange(isRestartingOffline, false)) SwitchToOffline();
    ServiceLocator::Requests->SetAcceptsRequests(true);
    const bool isRetry = std::exchange(usesRetryTimeout, false);
    serviceTimeout = !CanPlayOffline() ? ServiceTimeout{.duration = stallTimeout, .restartsWithData = true}
                     : isRetry         ? ServiceTimeout{.duration = retryTimeout, .restartsWithData = true}
                                       : ServiceTimeout();
}

bool CanStartOfflineAfter(const PanicReport& failure) {
    return failure.solution == PanicSolution::Restart && !IsHDFull(failure.message) && CanPlayOffline();
}

bool RestartOffline(const PanicReport& failure) {
    if (ApiHost().empty() || !CanStartOfflineAfter(failure)) return false;
    logger.Error("The start failed ({}); restarting without the service", failure.message);
    isRestartingOffline = true;
    RestartGame();
    return true;
}

void SwitchToOffline() {
    logger.Warn("The service cannot be reached: the game goes on without it");
    SetOffline(true);
}

void RegisterOfflinePlay(Features& features) {
    HomeEntries::Get().AddEntry<OfflineRow>(MatchListRow::Offline, "UI/Lobby/OfflineRow", &OfflineRow::ShouldShow);
    HomeEntries::Get().returnedHome.Add(HomeEntries::Get(), [] {
        ReconnectIfOffline();
        // Checks whether the player has played on another device meanwhile.
        ServiceLocator::SimulationManager->OnResume();
    });
    HomeEntries::Get().AddPrompt(HomePrompt::NewAccount, &AnnounceNewAccount);
    features.At(LifecycleEvent::EveryFrame, &EnforceTimeout);
    features.At(LifecycleEvent::Resume, &ReconnectIfOffline);
}

} // namespace client
