#include "simulation/VideoReward.h"

#include "platform/input/RecentInput.h"
#include "state/ISimulationManager.h"

namespace client {

platform::Task<game::WatchedVideo> GiveVideoReward(game::RewardedVideoOffer offer) {
    game::WatchedVideo watched{.IsRewarded = true};
    if (offer.Reward.empty()) co_return watched;
    platform::RecordInput(); // counts the video as activity of the player, although there was no input meanwhile
    watched.Given = co_await EnqueueTogether(std::move(offer.Reward));
    co_return watched;
}

} // namespace client
