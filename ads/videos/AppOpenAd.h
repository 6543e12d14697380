#pragma once

#include "platform/core/Task.h"

namespace client {

// An ad that greets a player who was away for a while, under an experiment.

/// Whether there is one for an absence of that length.
bool CanShowAppOpenAd(platform::Seconds away);
platform::Errand<void> ShowAppOpenAdIfReady(platform::Seconds away);

} // namespace client
