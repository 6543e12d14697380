#include "lobby/prompts/PendingReward.h"

#include "app/GameState.h"
#include "economy/due_rewards/DueRewards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Rewards.h"
#include "ui/Loc.h"

namespace client {

namespace {

platform::DetachedTask<std::vector<game::Grant>> Claim(game::PendingReward reward) {
    co_await Enqueue(game::CreateClaimPendingRewardCommand(reward));
    co_return std::vector<game::Grant>(reward.rewards().begin(), reward.rewards().end());
}

std::vector<DueReward> FindPendingRewards() {
    std::vector<DueReward> due;
    for (const game::PendingReward& reward : GameState::Player->record.pending_rewards())
        due.push_back({"Art/Icons/Gift", Loc::alize("pr_description_" + reward.pending_reward_reason()),
                       [reward] { return Claim(reward); }});
    return due;
}

} // namespace

void RegisterPendingRewards(Features& features) {
    AddDueRewards(HomePrompt::PendingReward, &FindPendingRewards);
    features.At(LifecycleEvent::Resume, [] {
        if (GameState::Player && !GameState::Player->record.pending_rewards().empty())
            HomeEntries::Get().promptBecameDue();
    });
}

} // namespace client
