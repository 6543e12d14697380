#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

/// Creates the profile that other players' clients read. The matchmaking score is the player's level.
boost::json::object GenerateMetadata(LivePlayer& player, Time now);

/// Whether the current player may upload a profile picture.
bool CanSetCustomProfilePicture(const Player& player);
/// Makes the right to upload a picture permanent once the player is connected to the social network. Runs each session.
void KeepCustomProfilePicture(const Player& player);

} // namespace game
