#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether somebody has touched, pressed or typed anything, unless that was longer ago.
bool IsInUse(Seconds ago);

} // namespace platform
