#pragma once

#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// Gives the reward for a video immediately, and counts the video as activity of the player.
platform::Task<game::WatchedVideo> GiveVideoReward(game::RewardedVideoOffer offer);

} // namespace client
