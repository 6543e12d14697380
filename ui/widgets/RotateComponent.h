#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Turns something without end: rays of light, a wheel that says "wait".
class RotateComponent : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    void Stop() { turning.Stop(); }

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

    platform::Ref<platform::Node> Target; // its own node when there is none
    bool PlayAutomatically = false, CounterClockWise = false;
    float RotateDuration = 4; // seconds per loop
    int RotateAmount = 360;   // degrees per loop, which begins anew where the first began
    platform::Tween turning;
};

} // namespace client
