#pragma once

#include "ui/Features.h"

namespace client {

/// Registers all parts of the game; called once per engine.
Features RegisterFeatures();

} // namespace client
