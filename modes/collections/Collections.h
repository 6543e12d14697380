#pragma once

#include "ui/Features.h"

namespace client {

/// For some weeks the player collects tile styles: turns bring what they cost, and a full set brings one more.
void RegisterCollections(Features& features);

} // namespace client
