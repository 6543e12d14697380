#pragma once

#include "ui/Features.h"

namespace client {

/// Registers all features of the game. Call it once per engine.
Features RegisterFeatures();

} // namespace client
