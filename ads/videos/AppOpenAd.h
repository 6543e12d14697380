#pragma once

#include "platform/core/Task.h"

namespace client {

// App-open ads are shown when a player returns to the app. Only players in an experiment see them.

/// Whether an app-open ad is ready, and may be shown to a player who was away for this time. The content sets the
/// minimum and maximum time.
bool CanShowAppOpenAd(platform::Seconds timeAway);
platform::DetachedTask<void> ShowAppOpenAdIfReady(platform::Seconds timeAway);

} // namespace client
