#pragma once

#include "ui/Features.h"

namespace client {

/// An event of some weeks in which the player collects tile styles. Turns earn the currency for them, and a full set
/// brings a reward tile.
void RegisterCollections(Features& features);

} // namespace client
