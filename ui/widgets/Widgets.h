#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the small widgets that the game's screens consist of.
void RegisterWidgets(Features& features);

} // namespace client
