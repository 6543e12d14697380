#include "simulation/VideoReward.h"

#include "app/ServiceLocator.h"
#include "platform/input/InUse.h"
#include "state/ISimulationManager.h"

namespace client {

platform::Task<game::WatchedVideo> GiveVideoReward(game::RewardedVideoOffer offer) {
    game::WatchedVideo watched{.IsRewarded = true};
    if (offer.Reward.empty()) co_return watched;
    platform::NoteUse(); // the game itself may have paused meanwhile
    const auto given = EnqueueTogether(std::move(offer.Reward));
    if (ServiceLocator::SimulationManager) ServiceLocator::SimulationManager->ForceSave();
    watched.Given = co_await given;
    co_return watched;
}

} // namespace client
