#pragma once

#include "ui/Features.h"

namespace client {

// The service cannot be reached. Whoever has played on this device before plays on: the settings that it sent last hold
// on, his matches with others wait, and what he does arrives with the next start that finds it.

/// Whether it stands for no answer of the service: nobody has answered, or somebody else, like the sign-in page of a
/// hotel. What the service itself says is told to the player.
bool IsNoAnswer(int errorCode);

/// Whether the game of the device's player is here.
bool CanPlayAlone();
/// A start tries the service again. All its steps together wait for a short while only, where somebody can play alone.
void TryService();
/// From now until the next start.
void PlayAlone();

void RegisterPlayingAlone(Features& features);

} // namespace client
