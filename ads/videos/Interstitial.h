#pragma once

#include "platform/core/Task.h"

namespace client {

/// Shows an ad that nobody has asked for. The context says between which screens, the reason why it is time for one.
/// Whether there was one to see.
platform::Errand<bool> ShowInterstitialAd(std::string context, std::string reason);

} // namespace client
