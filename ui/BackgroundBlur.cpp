#include "ui/BackgroundBlur.h"

#include "app/ServiceLocator.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;

platform::Task<void> BackgroundBlur::Toggle(bool on, bool shouldAnimate) {
    freezeTimer.Stop();
    strengthTween.Finish();
    isFrozen = false;
    freezeTimer = platform::CallAfter(
        1s,
        [self = platform::Ref(this)] {
            if (self) self->isFrozen = true;
        },
        true);
    if (!shouldAnimate) {
        isOn = on;
        strength = on ? MaxBlurStrength : 0;
        co_return;
    }
    if (!on && !isOn) co_return;
    isOn = true;
    strength = on ? 0 : MaxBlurStrength;
    strengthTween = platform::TweenValue(
        *this, [this] { return strength; }, [this](float value) { strength = value; }, on ? MaxBlurStrength : 0.f,
        {750ms});
    if (!on) strengthTween.OnComplete([this] { isOn = false; });
    co_await strengthTween;
}

void TranslucentPanel::UpdateFromBlur() {
    const BackgroundBlur* blur = ServiceLocator::UI ? &ServiceLocator::UI->Blur() : nullptr;
    strength = blur ? blur->Strength() : 0;
    frozen = blur && blur->IsFrozen();
}

} // namespace client
