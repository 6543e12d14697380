#pragma once

#include "state/Commands.h"

namespace game {

/// The player is through with choosing how he goes on, as a guest or with an account.
PlayerCommand CreateFinalizeAccountSetupCommand();
/// Whoever has an account passes the first match on a new device before he can say so: that is no game to keep beside
/// the one of his account.
bool HasGameToKeep(const Player& player);
/// Coins for connecting with the social network, once.
PlayerCommand CreateClaimIncentivizedFacebookConnectReward();
void AddAccountCommands(CommandTable& commands);

} // namespace game
