#pragma once

#include "services/social/SignIn.h"

namespace game {
class LivePlayer;
}

namespace client {

/// Signs in with an account that the player has elsewhere: the screen is covered meanwhile, and a failure is told.
/// Where that account belongs to another player of this game, the game starts anew as him. Whether the player is
/// connected and stays who he is.
platform::Errand<bool> ConnectWith(SignInProvider provider);
/// Connects with the social network, which pays coins once; they fly up.
platform::Errand<bool> ConnectForReward();
/// With each session: he has connected, but the program ended before he had his coins.
platform::Task<void> PayPromisedReward(bool isNewDay);
/// Whether that would bring coins now.
bool CanReceiveFacebookConnectReward(const game::LivePlayer& player);
/// "250"
std::string FacebookConnectRewardText();

} // namespace client
