#include "state/Rewards.h"

#include "state/Commands.h"
#include "state/Flags.h"
#include "state/Requirements.h"

namespace game {

namespace {
constexpr int MaxPendingRewards = 100;
}

PlayerCommand CreateAddPendingRewardCommand(const GrantList& grants, std::string reason, int triggerEtid) {
    AddPendingRewardCommand payload;
    *payload.mutable_grants() = grants;
    payload.set_pending_reward_reason(std::move(reason));
    payload.set_trigger_etid(triggerEtid);
    return Command(std::move(payload));
}
PlayerCommand CreateClaimPendingRewardCommand(const PendingReward& reward) {
    ClaimPendingRewardCommand payload;
    payload.set_reward_id(reward.reward_id());
    return Command(std::move(payload));
}
PlayerCommand CreateClaimSingleTimeRewardCommand(int rewardEtid) {
    ClaimSingleTimeRewardCommand payload;
    payload.set_entity_template_id(rewardEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const AddPendingRewardCommand& command, CommandScope& scope) {
    auto& pending = *scope.player.record.mutable_pending_rewards();
    if (pending.size() >= MaxPendingRewards) return OkResult(); // the list is full: the new reward is dropped
    PendingReward& added = *pending.Add();
    // Uses the command's id, so that the reward has the same id if the command runs again.
    added.set_reward_id(scope.command.header().command_id());
    added.set_trigger_etid(command.trigger_etid());
    added.set_pending_reward_reason(command.pending_reward_reason());
    *added.mutable_rewards() = command.grants();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClaimPendingRewardCommand& command, CommandScope& scope) {
    auto& pending = *scope.player.record.mutable_pending_rewards();
    const auto entry = std::ranges::find(pending, command.reward_id(), &PendingReward::reward_id);
    if (entry == pending.end()) return ErrorResult(fmt::format("Failed to find reward id {}", command.reward_id()));
    const PendingReward claimed = *entry;
    pending.erase(entry);
    ProcessGrants(scope.player, claimed.rewards(), scope.now,
                  scope.CreateContext(GrantContextType::PendingReward,
                                      {{client::StatsProp::additional_source, claimed.pending_reward_reason()}}));
    IncrementCounter(scope.player, "pr_claim_" + claimed.pending_reward_reason());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClaimSingleTimeRewardCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return ErrorResult(fmt::format("Unknown entity template - {}", etid));
    const auto* reward = FindComponent<SingleTimeRewardComponent>(record);
    if (!reward)
        return ErrorResult(fmt::format("Entity template didn't have a single time grant attached to it {}", etid));
    const RequirementSet* claim = reward->has_claim_requirements() ? &reward->claim_requirements() : nullptr;
    if (!CheckVisibleAndUnlocked(claim, scope.player, scope.now))
        return ErrorResult(fmt::format("Grant could not be claimed {}", etid));

    if (HasClaimedSingleTimeReward(scope.player, etid)) return OkResult();
    ProcessGrants(scope.player, reward->grants(), scope.now, scope.CreateContext(GrantContextType::SingleTimeReward));
    MarkSingleRewardClaimed(scope.player, etid);
    return OkResult();
}

void AddRewardCommands(CommandTable& commands) {
    commands.Add<AddPendingRewardCommand>(SavePolicy::Urgent);
    commands.Add<ClaimPendingRewardCommand>();
    commands.Add<ClaimSingleTimeRewardCommand>();
}

} // namespace game
