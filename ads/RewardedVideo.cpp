#include "ads/RewardedVideo.h"

namespace client {

namespace {
std::function<platform::Task<bool>(RewardedVideoOffer)>& Show() {
    static std::function<platform::Task<bool>(RewardedVideoOffer)> show;
    return show;
}
} // namespace

void ShowRewardedVideosWith(std::function<platform::Task<bool>(RewardedVideoOffer offer)> show) {
    Show() = std::move(show);
}

platform::Task<bool> WatchRewardedVideo(RewardedVideoOffer offer) {
    if (!Show()) co_return false;
    co_return co_await Show()(std::move(offer));
}

} // namespace client
