#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Rotates something endlessly: rays of light, a loading wheel.
class RotateComponent : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    void Stop() { turning.Stop(); }

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

    platform::Ref<platform::Node> Target; // empty for its own node
    bool PlayAutomatically = false, CounterClockWise = false;
    float RotateDuration = 4; // seconds per loop
    int RotateAmount = 360;   // degrees per loop; each loop starts at the same angle
    platform::Tween turning;
};

} // namespace client
