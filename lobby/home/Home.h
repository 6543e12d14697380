#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the home screen, with which the game starts, and the list of matches on it.
void RegisterHome(Features& features);

} // namespace client
