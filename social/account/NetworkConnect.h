#pragma once

#include "services/social/SignIn.h"

namespace game {
class LivePlayer;
}

namespace client {

/// Signs in with an account at another provider, behind a loading screen. Shows an error if that fails. If the account
/// belongs to another player, the game restarts as that player. Returns whether the current player is now connected.
platform::DetachedTask<bool> ConnectWith(SignInProvider provider);
/// Connects to the social network, and gives coins if it is the first time.
platform::DetachedTask<bool> ConnectForReward();
/// Runs each session: gives the coins if the game has ended between connecting and giving them.
platform::Task<void> PayPromisedReward(bool isNewDay);
/// Whether connecting would give coins now.
bool CanReceiveFacebookConnectReward(const game::LivePlayer& player);
/// Returns the number of coins as text, such as "250".
std::string FacebookConnectRewardText();

} // namespace client
