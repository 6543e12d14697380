#pragma once

#include "state/Commands.h"

namespace game {

// Rewards for friends who install the game after the player's invitation. Each milestone, a number of friends, is paid
// once.

/// Counts new friends and pays every milestone that they reach. Changes nothing if there is no new milestone.
PlayerCommand CreateClaimInstallAttributionCommand(const std::vector<std::int64_t>& friends);
void AddInstallAttributionCommand(CommandTable& commands);

/// The player's progress towards the milestones. Friends count from the last paid milestone on.
struct InvitedFriends {
    const InstallAttributionComponent* milestones = nullptr; ///< null if there are no milestones
    int rewardedTiers = 0;
    int rewardedFriends = 0, progress = 0; ///< friends up to the last milestone that was paid, and beyond it
    int reachedTier = -1;                  ///< highest milestone that is reached and not paid yet; -1 for none

    bool IsFinished() const { return !milestones || rewardedTiers >= milestones->tiers_size(); }
};
/// `claimable`: all friends that the service attributes to the player, paid or not.
InvitedFriends CountInvitedFriends(const LivePlayer& player, const std::vector<std::int64_t>& claimable);

} // namespace game
