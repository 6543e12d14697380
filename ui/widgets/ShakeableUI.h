#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// Shakes its node to show that an input was wrong.
class ShakeableUI : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void BeginShake();

private:
    float ShakeDur = 0, ShakeStr = 0; // duration in seconds, and distance in layout units
    int ShakeVibrato = 10;
    platform::Tween shake;
};

} // namespace client
