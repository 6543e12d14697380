#pragma once

#include "state/Commands.h"

namespace game {

// Friends who came through the player's invitation are worth something to him: each milestone of so many pays once.

/// Counts new friends and pays for every milestone that they reach. Without a new milestone nothing changes.
PlayerCommand CreateClaimInstallAttributionCommand(const std::vector<std::int64_t>& friends);
void AddInstallAttributionCommand(CommandTable& commands);

/// How far he is. Friends count from the last milestone on.
struct InvitedFriends {
    const InstallAttributionComponent* content = nullptr; ///< null while there are no milestones
    int rewardedTiers = 0;
    int base = 0, progress = 0; ///< friends up to the last milestone that was paid, and beyond it
    int reachedTier = -1;       ///< the highest that waits to be paid

    bool IsFinished() const { return !content || rewardedTiers >= content->tiers_size(); }
};
/// `claimable`: those of whom the service says so, paid or not.
InvitedFriends CountInvitedFriends(const LivePlayer& player, const std::vector<std::int64_t>& claimable);

} // namespace game
