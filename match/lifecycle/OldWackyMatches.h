#pragma once

#include "platform/core/Task.h"

namespace client {

/// Gives up the matches of wacky days that are over: their rules went with their event.
platform::Errand<void> CancelOldWackyModeMatches();

} // namespace client
