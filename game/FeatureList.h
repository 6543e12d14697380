#pragma once

#include "ui/Features.h"

namespace client {

/// Everything the game consists of. Once per engine.
Features RegisterFeatures();

} // namespace client
