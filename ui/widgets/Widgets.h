#pragma once

#include "ui/Features.h"

namespace client {

/// The small parts that the game's screens are made of.
void RegisterWidgets(Features& features);

} // namespace client
