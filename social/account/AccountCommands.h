#pragma once

#include "state/Commands.h"

namespace game {

/// Records that the player has chosen to play as a guest or with an account.
PlayerCommand CreateFinalizeAccountSetupCommand();
/// Whether a guest's save is worth keeping when the player signs in to an account.
bool HasProgressToKeep(const Player& player);
/// Gives coins for connecting to the social network, once.
PlayerCommand CreateClaimIncentivizedFacebookConnectReward();
void AddAccountCommands(CommandTable& commands);

} // namespace game
