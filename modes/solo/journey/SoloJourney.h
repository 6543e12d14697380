#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the solo journey: an event of several days in which the player solves a series of solo puzzles, shown as a
/// journey across a map.
void RegisterSoloJourney(Features& features);

} // namespace client
