#pragma once

#include "ui/Features.h"

namespace client {

/// The list of matches, the ways to a new one, and what matches have to tell at home.
void RegisterMatchScreens(Features& features);

} // namespace client
