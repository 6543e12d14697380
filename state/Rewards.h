#pragma once

#include "state/Grants.h"

namespace game {

// Pending rewards, which the home screen shows in order, the oldest first; and one-time rewards.

/// Stores grants until the home screen shows them. The reason selects the texts.
PlayerCommand CreateAddPendingRewardCommand(const GrantList& grants, std::string reason, int triggerEtid);
PlayerCommand CreateClaimPendingRewardCommand(const PendingReward& reward);

/// Gives the reward unless the player has had it.
PlayerCommand CreateClaimSingleTimeRewardCommand(int rewardEtid);

void AddRewardCommands(CommandTable& commands);

} // namespace game
