#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the daily crossword for a single player, and the solo journey, an event with such crosswords.
void RegisterSolo(Features& features);

} // namespace client
