#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "devtools/DeveloperTools.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/Resources.h"

namespace client {
namespace {

void FinishChallenges(const game::AdminCommand&, game::CommandScope& scope) {
    for (const auto& challenge : ServiceLocator::RewardPass->GetChallenges()) {
        const auto track = game::TrackOf(scope.player, *challenge.Record, scope.now);
        auto& state = game::EnsureGoalState(scope.player, challenge.Record->entity_template_id(), scope.now);
        state.set_score(track.TierPoints.back());
        state.set_next_claimable_tier_index(int(track.TierPoints.size()) - 1);
    }
}

void GiveKeys(const game::AdminCommand&, game::CommandScope& scope) {
    game::GrantResource(scope.player, KnownETs::RewardPassResource, 100, scope.now, game::GrantContextType::Admin);
}

const DeveloperTools rewardPassTools([](DeveloperTools& tools) {
    tools.Action("FinishPassChallenges", &FinishChallenges);
    tools.Action("GivePassKeys", &GiveKeys);
    tools.Button("Pass challenges done", [] { RunAction("FinishPassChallenges"); }, DeveloperTools::ButtonGroup::Rare);
    tools.Button("+100 pass keys", [] { RunAction("GivePassKeys"); }, DeveloperTools::ButtonGroup::Rare);
});

} // namespace
} // namespace client
