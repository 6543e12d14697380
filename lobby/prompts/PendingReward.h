#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the prompt that gives the player's pending rewards on the home screen.
void RegisterPendingRewards(Features& features);

} // namespace client
