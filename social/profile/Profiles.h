#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the screens and widgets that show players.
void RegisterProfiles(Features& features);

} // namespace client
