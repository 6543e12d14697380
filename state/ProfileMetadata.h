#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

/// Creates the player's profile as other players' clients read it. The matchmaking score in it is the player's level.
boost::json::object GenerateMetadata(LivePlayer& player, Time now);

bool CanSetCustomProfilePicture(const Player& player);
/// Makes the right to upload a profile picture permanent if the player is connected to the social network. Runs in each
/// session.
void KeepCustomProfilePicture(const Player& player);

} // namespace game
