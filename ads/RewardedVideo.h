#pragma once

#include "platform/core/Task.h"

#include <functional>
#include <string>

namespace client {

/// What a video is offered for. The names go to analytics.
struct RewardedVideoOffer {
    std::string Reason, Placement, RewardedCurrency;
    int RewardedAmount = 0;
};

/// Shows a video. Whether the player has seen enough of it to get the reward; never while there are no ads.
platform::Task<bool> WatchRewardedVideo(RewardedVideoOffer offer);

/// Set by whoever can show videos.
void ShowRewardedVideosWith(std::function<platform::Task<bool>(RewardedVideoOffer offer)> show);

} // namespace client
