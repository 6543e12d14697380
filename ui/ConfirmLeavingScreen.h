#pragma once

#include "platform/core/Task.h"

namespace client {

/// Called before a new screen opens. May ask the player for confirmation, for example during a duel. Returns false if
/// the current screen has to stay.
inline platform::Task<bool> (*ConfirmLeavingScreen)() = nullptr;

} // namespace client
