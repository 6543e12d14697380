#pragma once

#include "platform/core/Task.h"

namespace client {

// Under an experiment, players who return to the app see an ad.

/// Whether an ad is ready and due after an absence of this length.
bool CanShowAppOpenAd(platform::Seconds away);
platform::DetachedTask<void> ShowAppOpenAdIfReady(platform::Seconds away);

} // namespace client
