#pragma once

#include "services/social/SignIn.h"

namespace game {
class LivePlayer;
}

namespace client {

/// Signs in with an account at another provider, behind a loading screen. Shows an error if that fails, but not if the
/// player cancels. If the provider's account already belongs to another player of this game, the game restarts as that
/// player. Returns whether the current player is now connected.
platform::DetachedTask<bool> ConnectWith(SignInProvider provider);
/// Connects to the social network. Gives coins for that if CanReceiveFacebookConnectReward was true before. Returns
/// whether the player is now connected.
platform::DetachedTask<bool> ConnectForReward();
/// Called at the start of each session. Gives the coins for connecting if the game was closed before it could give
/// them.
platform::Task<void> GivePromisedConnectReward(bool isNewDay);
/// Whether the player would get coins for connecting to the social network now.
bool CanReceiveFacebookConnectReward(const game::LivePlayer& player);
/// Returns the number of coins for connecting as text, such as "250".
std::string FacebookConnectRewardText();

} // namespace client
