#pragma once

#include "state/Grants.h"

namespace game {

// Pending rewards, which the player receives on the home screen; and rewards that a player gets only once.

/// Creates a command that stores grants until the home screen shows and gives them. `reason` selects the text that
/// describes the reward.
PlayerCommand CreateAddPendingRewardCommand(const GrantList& grants, std::string reason, int triggerEtid);
PlayerCommand CreateClaimPendingRewardCommand(const PendingReward& reward);

/// Creates a command that gives a one-time reward. Nothing is given if the player has already received it.
PlayerCommand CreateClaimSingleTimeRewardCommand(int rewardEtid);

void AddRewardCommands(CommandTable& commands);

} // namespace game
