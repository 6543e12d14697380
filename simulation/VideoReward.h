#pragma once

#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

/// The player has earned what a video was offered for: gives it at once, and saves it before anything else happens.
platform::Task<game::WatchedVideo> GiveVideoReward(game::RewardedVideoOffer offer);

} // namespace client
