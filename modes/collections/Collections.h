#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the collections: events that last some weeks, in which the player collects tile styles. Turns earn the
/// currency that the tiles cost. A complete set brings a reward tile.
void RegisterCollections(Features& features);

} // namespace client
