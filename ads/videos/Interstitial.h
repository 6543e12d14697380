#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

/// Shows an interstitial. `context` names the transition between two screens, `reason` says why the ad is due. Returns
/// whether the player saw an ad; only then is the reward granted.
platform::DetachedTask<bool> ShowInterstitialAd(std::string context, std::string reason,
                                                std::vector<game::PlayerCommand> reward = {});

} // namespace client
