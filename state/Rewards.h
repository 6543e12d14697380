#pragma once

#include "state/Grants.h"

namespace game {

// Rewards that wait for the home screen, the oldest first, and rewards that a player gets once in his life.

/// Keeps the grants of a record until they can be shown. The reason names the texts that will go with them.
PlayerCommand CreateAddPendingRewardCommand(const GrantList& grants, std::string reason, int triggerEtid);
PlayerCommand CreateClaimPendingRewardCommand(const PendingReward& reward);

/// Gives the reward unless the player has had it.
PlayerCommand CreateClaimSingleTimeRewardCommand(int rewardEtid);

void AddRewardCommands(CommandTable& commands);

} // namespace game
