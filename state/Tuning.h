#pragma once

#include "state/LivePlayer.h"

namespace game {

/// The numbers that concern the whole game. Content without them reads as all zero.
const GlobalTuningComponent& Tuning(const LivePlayer& player);

} // namespace game
