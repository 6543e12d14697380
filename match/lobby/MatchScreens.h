#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the list of matches, the screens for new matches, and the home screen's dialogs about matches.
void RegisterMatchScreens(Features& features);

} // namespace client
