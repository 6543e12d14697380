#pragma once

#include "platform/core/Task.h"

namespace client {

/// Asked before any other screen slides in over the one that is in front, whatever leads there. Whoever would lose
/// something by that, such as a match, answers whether the player goes, and may ask him.
inline platform::Task<bool> (*MayLeaveScreen)() = nullptr;

} // namespace client
