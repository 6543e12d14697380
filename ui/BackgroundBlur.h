#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"

namespace client {

/// How strongly everything behind the translucent panels is blurred. While it changes, and a second longer, the panels
/// follow what moves behind them; then they keep the picture they have.
class BackgroundBlur : public platform::Object {
public:
    static constexpr float MaxBlurStrength = 15;

    /// Ends once it is fully on or off. A change that is still going on jumps to its end first.
    platform::Task<void> Toggle(bool on, bool shouldAnimate);
    bool IsOn() const { return isOn; }
    bool IsFrozen() const { return isFrozen; }
    float Strength() const { return isOn ? strength : 0; }

private:
    bool isOn = false, isFrozen = false;
    float strength = 0;
    platform::Tween ramp, freeze;
};

/// Shows what lies behind it as blurred as the background is now.
class TranslucentPanel : public platform::BlurPanel {
public:
    static void Describe(platform::Description& d) { BlurPanel::Describe(d); }

private:
    void OnEnabled() override { Follow(); }
    void OnFrame() override { Follow(); }
    void Follow();
};

} // namespace client
