#pragma once

#include "ui/Features.h"

namespace client {

/// Matches with others: managers and commands.
void RegisterMatches(Features& features);

} // namespace client
