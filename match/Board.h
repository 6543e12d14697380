#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the board's components, layouts and commands.
void RegisterBoard(Features& features);

} // namespace client
