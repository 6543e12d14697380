#pragma once

#include "state/Commands.h"

namespace game {

/// Records that the player has chosen to play as a guest or with an account.
PlayerCommand CreateFinalizeAccountSetupCommand();
/// Whether the save is worth keeping beside that of an account. One with a single match is not: on a new device, that
/// match comes before the sign-in.
bool HasGameToKeep(const Player& player);
/// Gives coins for connecting to the social network, once.
PlayerCommand CreateClaimIncentivizedFacebookConnectReward();
void AddAccountCommands(CommandTable& commands);

} // namespace game
