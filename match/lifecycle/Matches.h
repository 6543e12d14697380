#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the managers, commands and reminders of online matches.
void RegisterMatches(Features& features);

} // namespace client
