#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the daily crossword for a single player.
void RegisterSolo(Features& features);

} // namespace client
