#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Loads layouts for about this time, so that their screens later open without a delay. Call it in frames in which the
/// player waits anyway. Does nothing once all layouts are loaded.
void PreloadLayouts(Seconds time);

} // namespace platform
