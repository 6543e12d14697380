#pragma once

#include "platform/core/Geometry.h"

namespace platform {

/// Receives turns of the mouse wheel. `notches` is positive if the wheel is turned away from the player. The node under
/// the mouse is asked first, then its ancestors, until a handler returns true.
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual bool OnWheel(Vec2 mouse, float notches) = 0;
};

} // namespace platform
