#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Loads layouts for about this time. Call it in frames in which the player waits anyway.
void PreloadLayouts(Seconds time);

} // namespace platform
