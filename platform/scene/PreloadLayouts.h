#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Preloads layouts for about that time, so that their screens open without a delay. For frames in which the player
/// waits anyway; does nothing once all are loaded.
void PreloadLayouts(Seconds time);

} // namespace platform
