#pragma once

#include "platform/core/Geometry.h"

namespace platform {

/// Receives turns of the mouse wheel. `notches` is positive if the wheel is turned away from the player.
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual bool OnWheel(Vec2 mouse, float notches) = 0;
};

} // namespace platform
