#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the board's components and layouts.
void RegisterBoard(Features& features);

} // namespace client
