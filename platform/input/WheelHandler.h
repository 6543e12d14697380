#pragma once

#include "platform/core/Geometry.h"

namespace platform {

/// The wheel of a mouse, in notches away from the player. The nearest at or above what the mouse points at is told; who
/// has no use for it answers false, and the next one is asked.
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual bool OnWheel(Vec2 mouse, float notches) = 0;
};

} // namespace platform
