#pragma once

#include "analytics/FPSTracker.h"
#include "app/Panic.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace client {

class MainLoadingScreen;
class PanicPopup;

/// The first component of the game. It starts and restarts the game, updates services that have no frame callback, and
/// shows errors that stop the game.
class MainGame : public platform::Component {
public:
    static inline platform::Ref<MainGame> Instance;
    static void Describe(platform::Description& d);

    platform::Ref<MainLoadingScreen> LoadingScreen;
    platform::Ref<client::PanicPopup> PanicPopup, NewVersionPopup, SessionPanicPopup;

    void Begin();
    /// Restarts the game, beginning with the loading screen. Does nothing if a restart is already running.
    void Restart();
    void GoToStore();
    /// Called when the player's account is used on another device. Ends the session here.
    void OnStorageSessionInvalidated();
    /// Ends the session if the service has rejected the player's current token. This happens after the account got a
    /// new password or was deleted.
    void OnTokenRejected(const std::string& userToken);
    bool IsPanicked() const { return isPanicked; }

    const FPSTracker& GetFpsTracker() const { return fpsTracker; }

    // --- Suspensions. Their lengths are measured in real time.
    /// Restarts the game if the last suspension was too long. Returns whether it restarts.
    bool CheckForReloadRequired();
    /// Returns the length of the last suspension; empty if there was none.
    static std::optional<platform::Seconds> GetLastSuspendDuration() { return lastSuspendDuration; }
    /// Makes the next frame behave as if the game had been suspended for this time. For developer tools.
    void SimulateSuspension(platform::Seconds length);

private:
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override;
    void OnDestroyed() override;

    platform::Task<void> Load();
    /// Shows an ad after a suspension if one is due. The loading screen covers the game meanwhile.
    platform::DetachedTask<void> TryShowingAppOpenAd();
    void PumpServices();
    void OnBackPressed();
    void ShowPanic();
    platform::Task<void> EndSessionIfTokenRejected(std::string userToken);
    /// Saves the game on this device, and shows a popup with a single button, which restarts the game.
    void EndSession(const char* titleKey, const char* bodyKey);
    bool IsPopupShowing() const;

    FPSTracker fpsTracker;
    PanicReport lastPanic;
    bool isPanicked = false;
    bool doReloadCheck = false; // makes the next frame restart the game if it was suspended for too long
    platform::Seconds startTime{};
    std::optional<platform::Seconds> lastSuspendTime;
    static inline std::optional<platform::Seconds> lastSuspendDuration;
};

} // namespace client
