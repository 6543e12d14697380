#pragma once

#include "state/Commands.h"

namespace client {

/// Whether a reward that the network reports late can still be granted: the offer may have ended, or may have been paid
/// in another way. Tries the commands on a copy of the player, because a rejected command causes a panic.
bool CanStillGrant(const std::vector<game::PlayerCommand>& reward);

} // namespace client
