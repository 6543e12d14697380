#pragma once

#include "state/LivePlayer.h"

#include <boost/json.hpp>

namespace game {

/// What other players' games are told of this player. The score by which players are matched is his level.
boost::json::object GenerateMetadata(LivePlayer& player, Time now);

/// Whether the current player may upload a picture of his own.
bool CanSetCustomProfilePicture(const Player& player);
/// Whoever is connected to the social network keeps that right for good. With each session.
void KeepCustomProfilePicture(const Player& player);

} // namespace game
