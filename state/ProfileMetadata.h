#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

/// Describes the player as JSON for the clients of other players. The "ProgressionScore" in it is the player's level.
boost::json::object GenerateMetadata(LivePlayer& player, Time now);

bool CanSetCustomProfilePicture(const Player& player);
/// Makes the right to upload a profile picture permanent if the player is connected to the social network. Runs in each
/// session.
void KeepCustomPictureUnlocked(const Player& player);

} // namespace game
