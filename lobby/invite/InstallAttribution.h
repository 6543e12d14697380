#pragma once

#include "state/Commands.h"

namespace game {

// Rewards for inviting friends who then install the game. A milestone is a number of such friends, and its reward is
// given once.

/// Creates a command that counts these friends, and grants the rewards of all milestones that the player reaches with
/// them. If the player reaches no new milestone, the command changes nothing.
PlayerCommand CreateClaimInstallAttributionCommand(const std::vector<std::int64_t>& friends);
void AddInstallAttributionCommand(CommandTable& commands);

/// The player's progress towards the milestones for invited friends.
struct InvitedFriends {
    const InstallAttributionComponent* milestones = nullptr; ///< null if there are no milestones
    int rewardedTiers = 0;
    /// `lastTierFriends` is the number of friends that the last rewarded milestone needed. `progress` is the number of
    /// friends beyond that.
    int lastTierFriends = 0, progress = 0;
    /// Index of the highest milestone that is reached but not rewarded yet; -1 if there is none.
    int reachedTier = -1;

    bool IsFinished() const { return !milestones || rewardedTiers >= milestones->tiers_size(); }
};
/// Computes the player's progress towards the milestones. `claimable` lists invited friends. Friends who were already
/// rewarded are not counted again.
InvitedFriends CountInvitedFriends(const LivePlayer& player, const std::vector<std::int64_t>& claimable);

} // namespace game
