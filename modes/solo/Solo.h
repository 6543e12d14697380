#pragma once

#include "ui/Features.h"

namespace client {

/// The daily crossword for a single player.
void RegisterSolo(Features& features);

} // namespace client
