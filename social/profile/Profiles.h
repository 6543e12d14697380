#pragma once

#include "ui/Features.h"

namespace client {

/// What shows players to each other.
void RegisterProfiles(Features& features);

} // namespace client
