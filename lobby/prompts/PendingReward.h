#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the rewards that wait until the player is at home.
void RegisterPendingRewards(Features& features);

} // namespace client
