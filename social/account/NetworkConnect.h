#pragma once

#include "services/social/SignIn.h"

namespace game {
class LivePlayer;
}

namespace client {

/// Connects the player with an account at Facebook, Apple or Google. Returns whether that succeeded. If the account
/// belongs to another player, the game restarts as that player.
platform::DetachedTask<bool> ConnectWith(SignInProvider provider);
/// Connects the player to the social network. Gives coins if CanReceiveFacebookConnectReward was true before. Returns
/// whether the player is now connected.
platform::DetachedTask<bool> ConnectForReward();
/// Gives the coins for connecting if the game was closed before it could give them.
platform::Task<void> GivePromisedConnectReward(bool isNewDay);
/// Whether the player would get coins for connecting to the social network now.
bool CanReceiveFacebookConnectReward(const game::LivePlayer& player);
/// Returns the number of coins for connecting as text, such as "250".
std::string FacebookConnectRewardText();

} // namespace client
