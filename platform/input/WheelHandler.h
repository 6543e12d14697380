#pragma once

#include "platform/core/Geometry.h"

namespace platform {

/// Receives the mouse wheel, in notches away from the player. The nearest handler at or above the node under the mouse
/// comes first; if it returns false, the next one is called.
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual bool OnWheel(Vec2 mouse, float notches) = 0;
};

} // namespace platform
