#pragma once

#include "analytics/FPSTracker.h"
#include "app/Panic.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace client {

class MainLoadingScreen;
class PanicPopup;

/// The boot component. It starts and restarts the game, updates services that have no frame callback of their own, and
/// shows errors that stop the game.
class MainGame : public platform::Component {
public:
    static inline platform::Ref<MainGame> Instance;
    static void Describe(platform::Description& d);

    platform::Ref<MainLoadingScreen> LoadingScreen;
    /// NewVersionPopup is for a required update, SessionPanicPopup for another device that has taken over.
    platform::Ref<client::PanicPopup> PanicPopup, NewVersionPopup, SessionPanicPopup;

    void Begin();
    /// Restarts the game from the loading screen. Calls during a restart do nothing.
    void Restart();
    void GoToStore();
    /// Called when another device plays with this player's account.
    void OnStorageSessionInvalidated();
    /// Called when the account has a new password or was deleted.
    void OnTokenRejected(const std::string& userToken);
    bool IsPanicked() const { return isPanicked; }

    const FPSTracker& GetFpsTracker() const { return fpsTracker; }

    // --- Suspensions, measured in real time.
    /// Restarts the game if the last suspension was too long. Returns whether it was.
    bool CheckForReloadRequired();
    /// Returns how long the last suspension took; none before the first one.
    static std::optional<platform::Seconds> GetLastSuspendDuration() { return lastSuspendDuration; }
    /// For developers: the next frame behaves as after a suspension of this length.
    void SimulateSuspension(platform::Seconds length);

private:
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override;
    void OnDestroyed() override;

    platform::Task<void> Load();
    /// Shows an ad to a player who returns, behind the loading screen, if one is due.
    platform::DetachedTask<void> TryShowingAppOpenAd();
    void PumpServices();
    void OnBackPressed();
    void ShowPanic();
    platform::Task<void> EndSessionIfTokenRejected(std::string userToken);
    /// Saves the game on this device and stops it. The player can only restart it.
    void EndSession(const char* title, const char* body);
    bool IsPopupShowing() const;

    FPSTracker fpsTracker;
    PanicReport lastPanic;
    bool isPanicked = false;
    bool doReloadCheck = false; // in the next frame
    platform::Seconds startTime{};
    std::optional<platform::Seconds> lastSuspendTime;
    static inline std::optional<platform::Seconds> lastSuspendDuration;
};

} // namespace client
