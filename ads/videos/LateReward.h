#pragma once

#include "state/Commands.h"

namespace client {

/// Whether a reward can still be granted that the ad network has reported late. The offer may have ended, or the player
/// may have paid for it in another way. Runs the commands on a copy of the player first, because a rejected command
/// stops the game.
bool CanStillGrant(const std::vector<game::PlayerCommand>& reward);

} // namespace client
