#pragma once

#include "ui/Features.h"

namespace client {

/// A crossword a day for one player.
void RegisterSolo(Features& features);

} // namespace client
