#include "lobby/invite/InstallAttribution.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "state/Grants.h"
#include "state/LivePlayer.h"
#include "state/TrustedGains.h"

namespace game {

namespace {

const InstallAttributionComponent* GetMilestones(const LivePlayer& player) {
    return FindComponent<InstallAttributionComponent>(player, KnownETs::FeatureInstallAttribution);
}

/// Returns the friends for whom the player has not been rewarded yet, without duplicates.
std::vector<std::int64_t> FilterNewFriends(const Player& player, const auto& friends) {
    std::vector<std::int64_t> newFriends;
    for (const std::int64_t id : friends)
        if (!client::Contains(player.install_attribution().rewarded_installs(), id) &&
            !client::Contains(newFriends, id))
            newFriends.push_back(id);
    return newFriends;
}

} // namespace

PlayerCommand CreateClaimInstallAttributionCommand(const std::vector<std::int64_t>& friends) {
    ClaimInstallAttributionCommand payload;
    payload.mutable_install_attributions()->Assign(friends.begin(), friends.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimInstallAttributionCommand& command, CommandScope& scope) {
    if (command.install_attributions().empty()) return ErrorResult("no install attributions");
    const auto* milestones = GetMilestones(scope.player);
    if (!milestones) return ErrorResult("failed to find install attribution tuning");
    PlayerCommandResult result = OkResult();
    const auto newFriends = FilterNewFriends(scope.player.record, command.install_attributions());
    const InstallAttributionState& stateBefore = scope.player.record.install_attribution();
    const int total = stateBefore.rewarded_installs_size() + int(newFriends.size());
    GrantList rewards;
    int tier = stateBefore.num_rewarded_tiers();
    for (; tier < milestones->tiers_size() && total >= milestones->tiers(tier).num_installs(); ++tier)
        rewards.MergeFrom(milestones->tiers(tier).rewards());
    // No new milestone was reached, for instance because of a double tap.
    if (tier == stateBefore.num_rewarded_tiers()) return result;
    auto& state = *scope.player.record.mutable_install_attribution();
    state.set_num_rewarded_tiers(tier);
    state.mutable_rewarded_installs()->Add(newFriends.begin(), newFriends.end());
    const auto grants =
        ProcessGrants(scope.player, rewards, scope.now, scope.CreateContext(GrantContextType::InviteFriend))
            .Flattened();
    result.mutable_claim_install_attribution_result()->mutable_grants()->Assign(grants.begin(), grants.end());
    return result;
}

void AddInstallAttributionCommand(CommandTable& commands) {
    commands.Add<ClaimInstallAttributionCommand>(SavePolicy::Urgent);
    RegisterGainName<ClaimInstallAttributionCommand>([](const auto& claim) {
        // Names the reward after the friends who have installed the game. If the player later continues another save,
        // only rewards with a name are kept.
        return fmt::format("friends {}", fmt::join(claim.install_attributions(), " "));
    });
}

InvitedFriends CountInvitedFriends(const LivePlayer& player, const std::vector<std::int64_t>& claimable) {
    const InstallAttributionState& state = player.record.install_attribution();
    InvitedFriends friends{.milestones = GetMilestones(player),
                           .rewardedTiers = state.num_rewarded_tiers(),
                           .lastTierFriends = state.rewarded_installs_size(),
                           .progress = int(FilterNewFriends(player.record, claimable).size())};
    if (!friends.milestones) return friends;
    const auto& tiers = friends.milestones->tiers();
    if (friends.rewardedTiers > 0 && friends.rewardedTiers <= tiers.size()) {
        const int friendsAtLastTier = tiers[friends.rewardedTiers - 1].num_installs();
        friends.progress += std::max(0, friends.lastTierFriends - friendsAtLastTier);
        friends.lastTierFriends = std::min(friends.lastTierFriends, friendsAtLastTier);
    }
    for (int tier = friends.rewardedTiers; friends.progress > 0 && tier < tiers.size(); ++tier)
        if (friends.lastTierFriends + friends.progress >= tiers[tier].num_installs()) friends.reachedTier = tier;
    return friends;
}

} // namespace game
