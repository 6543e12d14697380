#pragma once

#include "ui/Features.h"

namespace client {

// The service cannot be reached. Whoever has played on this device before plays on: the settings that it sent last hold
// on, his matches with others wait, and what he does arrives with the next start that finds it.

/// Whether the game of the device's player is here.
bool CanPlayAlone();
/// From now until the next start.
void PlayAlone();

void RegisterPlayingAlone(Features& features);

} // namespace client
