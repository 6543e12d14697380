#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the small components that the layouts of the game use.
void RegisterWidgets(Features& features);

} // namespace client
