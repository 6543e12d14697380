#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the collections: events in which the player collects tile styles.
void RegisterCollections(Features& features);

} // namespace client
