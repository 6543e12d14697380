#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

/// Shows an interstitial. `context` names the transition between two screens, and `reason` tells why the ad is due.
/// Returns whether the player saw an ad. The reward is granted only in that case.
platform::DetachedTask<bool> ShowInterstitialAd(std::string context, std::string reason,
                                                std::vector<game::PlayerCommand> reward = {});

} // namespace client
