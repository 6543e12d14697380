#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the screens and widgets that show player profiles.
void RegisterProfiles(Features& features);

} // namespace client
