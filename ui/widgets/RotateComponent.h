#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Rotates a node endlessly, such as rays of light or a loading wheel.
class RotateComponent : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Play();
    void Stop() { turning.Stop(); }

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

    platform::Ref<platform::Node> Target; // the node to rotate; if empty, the component's own node
    bool PlayAutomatically = false, CounterClockWise = false;
    float RotateDuration = 4; // duration of one loop in seconds
    int RotateAmount = 360;   // degrees per loop; each loop starts at the initial angle again
    platform::Tween turning;
};

} // namespace client
