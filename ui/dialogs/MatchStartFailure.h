#pragma once

#include "platform/core/Task.h"

namespace client {

/// Tells the player that a match, round or puzzle could not be started.
platform::Task<bool> ShowMatchStartFailure();

} // namespace client
