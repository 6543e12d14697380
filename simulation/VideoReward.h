#pragma once

#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// Gives the reward of a rewarded video at once, and saves it.
platform::Task<game::WatchedVideo> GiveVideoReward(game::RewardedVideoOffer offer);

} // namespace client
