#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"

namespace client {

/// Controls the blur behind translucent panels.
class BackgroundBlur : public platform::Object {
public:
    static constexpr float MaxBlurStrength = 15;

    /// Turns the blur on or off, and completes when the transition has ended.
    platform::Task<void> Toggle(bool on, bool shouldAnimate);
    bool IsOn() const { return isOn; }
    bool IsFrozen() const { return isFrozen; }
    float Strength() const { return isOn ? strength : 0; }

private:
    bool isOn = false, isFrozen = false;
    float strength = 0;
    platform::Tween strengthTween, freezeTimer;
};

/// A panel that blurs what lies behind it. BackgroundBlur sets the strength of the blur.
class TranslucentPanel : public platform::BlurPanel {
public:
    static void Describe(platform::Description& d) { BlurPanel::Describe(d); }

private:
    void OnEnabled() override { UpdateFromBlur(); }
    void OnFrame() override { UpdateFromBlur(); }
    void UpdateFromBlur();
};

} // namespace client
