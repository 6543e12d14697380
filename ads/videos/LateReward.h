#pragma once

#include "state/Commands.h"

namespace client {

/// Whether a reward that the ad network has reported late can still be granted.
bool CanStillGrant(const std::vector<game::PlayerCommand>& reward);

} // namespace client
