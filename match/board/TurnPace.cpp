#include "match/board/TurnPace.h"

#include "match/board/BoardButtons.h"
#include "platform/core/MainLoop.h"
#include "platform/devices/Devices.h"
#include "platform/devices/DeviceStore.h"
#include "ui/DialogAnimations.h"

namespace client {

using platform::Devices;

namespace {
constexpr auto fastForwardKey = "FastForwardEnabled";
}

void TurnPace::Describe(platform::Description& d) {
    d.Bind<&TurnPace::FastForwardButton, &TurnPace::FastForwardOnButton, &TurnPace::FastForwardOffButton,
           &TurnPace::OnFastForwardClicked, &TurnPace::OnFastForwardClickedOff>();
}

void TurnPace::OnCreated() {
    Part<BoardButtons>().speedUpRequested.Add(*this, [this] {
        speed = std::max(tapSpeed, speed * 1.4f);
        isSkippingAnimation = isSpedUp = true;
    });
}

void TurnPace::ResetSpeed(float initialSpeed, bool allowsFastForward) {
    normalSpeed = initialSpeed;
    isSkippingAnimation = false;
    overshoot = 0;
    const bool isOn = Devices::Get().store.preferences.GetInt(fastForwardKey) > 0;
    SetFastForward(isOn && allowsFastForward);
    ShowFastForwardState(isOn);
}

void TurnPace::ShowFastForward(bool shown) {
    const bool isAppearing = shown && !FastForwardButton->IsActive();
    FastForwardButton->SetActive(shown);
    if (isAppearing) IgnoreTapsOnChange(*FastForwardButton); // avoids an accidental tap on the new button
}

void TurnPace::SaveFastForward(bool on) {
    auto& preferences = Devices::Get().store.preferences;
    preferences.SetInt(fastForwardKey, on);
    (void)preferences.Save(); // the setting applies to this session even if saving fails
    SetFastForward(on);
    ShowFastForwardState(on);
}

void TurnPace::SetFastForward(bool on) {
    isSpedUp = on;
    speed = on ? std::max(fastForwardSpeed, normalSpeed * 2) : normalSpeed;
}

void TurnPace::ShowFastForwardState(bool on) {
    FastForwardOnButton->SetActive(on);
    FastForwardOffButton->SetActive(!on);
}

platform::Task<void> TurnPace::Pause(int milliseconds) const {
    double secondsLeft = milliseconds / 1000. - std::exchange(overshoot, 0);
    // Checks the speed in every frame, so that a tap also shortens the current pause.
    while (secondsLeft > .001) {
        co_await platform::NextFrame();
        secondsLeft -= platform::MainLoop::Get().FrameDelta().count() * (isSkippingAnimation ? skipSpeed : speed);
    }
    overshoot = -secondsLeft;
}

} // namespace client
