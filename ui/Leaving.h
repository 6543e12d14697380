#pragma once

#include "platform/core/Task.h"

namespace client {

/// Called before another screen replaces the current one. Returns false to stay, for example in a match, and may ask
/// the player first.
inline platform::Task<bool> (*ConfirmLeavingScreen)() = nullptr;

} // namespace client
