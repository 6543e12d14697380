#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Loads layouts in advance, and stops after about `time`. Call this in frames in which the player waits anyway.
void PreloadLayouts(Seconds time);

} // namespace platform
