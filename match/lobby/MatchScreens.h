#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the list of matches, the screens for new matches, and the dialogs about matches at home.
void RegisterMatchScreens(Features& features);

} // namespace client
