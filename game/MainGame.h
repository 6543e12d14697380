#pragma once

#include "analytics/FPSTracker.h"
#include "app/Panic.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"

namespace client {

class MainLoadingScreen;
class PanicPopup;

/// The boot component: starts the game, drives in every frame what has no clock of its own, shows what it cannot go on
/// from, and starts it anew.
class MainGame : public platform::Component {
public:
    static inline platform::Ref<MainGame> Instance;
    static void Describe(platform::Description& d);

    platform::Ref<MainLoadingScreen> LoadingScreen;
    /// Two of them are for cases of their own: an update that is needed, and another device that has taken over.
    platform::Ref<client::PanicPopup> PanicPopup, NewVersionPopup, SessionPanicPopup;

    void Begin();
    /// Begins again with the loading screen. Once per start: further calls do nothing.
    void Restart();
    void GoToStore();
    /// Another device plays with this player's account.
    void OnStorageSessionInvalidated();
    /// His account has a new password, or is gone.
    void OnTokenOver(const std::string& userToken);
    bool IsPanicked() const { return isPanicked; }

    const FPSTracker& Frames() const { return fpsTracker; }

    // --- Suspensions, measured in real time.
    /// Restarts the game when the last one was too long. Whether it was.
    bool CheckForReloadRequired();
    /// None until the game has been away.
    static std::optional<platform::Seconds> GetLastSuspendDuration() { return lastSuspendDuration; }
    /// For developers: the next frame believes that the game was away for so long.
    void PretendSuspension(platform::Seconds length);

private:
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override;
    void OnDestroyed() override;

    platform::Task<void> Load();
    /// An ad may greet who comes back, behind the loading screen.
    platform::Errand<void> TryShowingAppOpenAd();
    void PumpServices();
    void OnBackPressed();
    void ShowPanic();
    platform::Task<void> EndIfTokenIsOver(std::string userToken);
    /// Only a restart leads on. What he has done here stays on the device.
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
