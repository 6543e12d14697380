#pragma once

#include "ui/Features.h"

namespace client {

/// The scene that the game opens with, and the matches in it.
void RegisterHome(Features& features);

} // namespace client
