#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the home scene, with which the game opens, and its matches.
void RegisterHome(Features& features);

} // namespace client
