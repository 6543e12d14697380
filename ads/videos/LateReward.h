#pragma once

#include "state/Commands.h"

namespace client {

/// Whether a reward can still be granted that the ad network has reported late.
bool CanStillGrant(const std::vector<game::PlayerCommand>& reward);

} // namespace client
