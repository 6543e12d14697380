#include "lobby/prompts/PendingReward.h"

#include "app/GameState.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Rewards.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

/// Gives the oldest reward that waits, and shows it.
platform::Task<bool> ClaimPendingReward() {
    const auto& waiting = GameState::Player->record.pending_rewards();
    if (waiting.empty()) co_return false;
    const game::PendingReward reward = waiting[0];
    std::vector<game::Grant> shown;
    std::optional<game::Grant> booster;
    for (const game::Grant& grant : reward.rewards())
        if (grant.grant_type() == game::ResourceGrant || grant.grant_type() == game::ExpiringResourceGrant)
            shown.push_back(grant);
        else if (grant.grant_type() == game::LeagueBoosterGrant)
            booster = grant;
    WrapErrors(Enqueue(game::CreateClaimPendingRewardCommand(reward)));
    co_await ChestOpenedDialog::DisplayAsOverlay(
        std::move(shown), false, Loc::alize("pr_description_" + reward.pending_reward_reason()), booster);
    co_return true;
}

} // namespace

void RegisterPendingRewards(Features& features) {
    HomeEntries::Get().Prompt(HomePrompt::PendingReward, [](HomeArrival) { return ClaimPendingReward(); });
    features.At(Moment::Return, [] {
        if (GameState::Player && !GameState::Player->record.pending_rewards().empty()) HomeEntries::Get().promptIsDue();
    });
}

} // namespace client
