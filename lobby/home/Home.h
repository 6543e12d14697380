#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the home scene, which is the first scene of the game, and its list of matches.
void RegisterHome(Features& features);

} // namespace client
