#pragma once

#include "platform/core/Task.h"

namespace client {

/// Called before another screen replaces the current one. May ask the player for confirmation, for example during a
/// match. Returns false if the current screen has to stay.
inline platform::Task<bool> (*ConfirmLeavingScreen)() = nullptr;

} // namespace client
