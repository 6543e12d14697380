#pragma once

#include "platform/core/Task.h"

namespace client {

/// Cancels the matches of wacky events that are over, since their rules are gone.
platform::DetachedTask<void> CancelOldWackyModeMatches();

} // namespace client
