#pragma once

#include "ui/Features.h"

namespace client {

/// A way of solo puzzles that is open to everybody for some days.
void RegisterSoloJourney(Features& features);

} // namespace client
