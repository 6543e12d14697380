#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the managers and commands of online matches.
void RegisterMatches(Features& features);

} // namespace client
