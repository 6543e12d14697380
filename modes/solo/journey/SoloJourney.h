#pragma once

#include "ui/Features.h"

namespace client {

/// An event of some days: a journey of solo puzzles for all players.
void RegisterSoloJourney(Features& features);

} // namespace client
