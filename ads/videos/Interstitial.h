#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

/// Grants the reward and returns true only if the player saw an ad.
platform::DetachedTask<bool> ShowInterstitialAd(std::string context, std::string reason,
                                                std::vector<game::PlayerCommand> reward = {});

} // namespace client
