#pragma once

#include "state/Commands.h"

namespace game {

/// The player is through with choosing how he goes on, as a guest or with an account.
PlayerCommand CreateFinalizeAccountSetupCommand();
/// Coins for connecting with the social network, once.
PlayerCommand CreateClaimIncentivizedFacebookConnectReward();
void AddAccountCommands(CommandTable& commands);

} // namespace game
