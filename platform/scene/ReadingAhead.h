#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Reads layouts that nobody has asked for yet, for about so long, so that their screens open without a hitch. For
/// frames in which the player waits anyway; once there are none left it does nothing.
void ReadLayoutsAhead(Seconds time);

} // namespace platform
