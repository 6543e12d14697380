#pragma once

#include "app/Panic.h"
#include "ui/Features.h"

namespace client {

// The service cannot be reached, fails, or somebody else answers, like the sign-in page of a hotel. Whoever has played
// on this device before plays on: the settings that it sent last hold on, his matches with others wait, and what he
// does arrives with the next start that finds it. Only what closes the game for everybody, or has ended his account, is
// told.

/// Whether the game of the device's player is here.
bool CanPlayAlone();
/// A start tries the service again. All its steps together wait for a short while only, where somebody can play alone.
void TryService();
/// From now until the next start.
void PlayAlone();
/// Whoever has played before gets home whatever goes wrong in a start, except for what he has to hear of, such as a
/// full disk.
bool CanGoHomeAfter(const PanicReport& failure);
/// A start has failed: whether it begins again without the service.
bool StartAlone(const PanicReport& failure);

void RegisterPlayingAlone(Features& features);

} // namespace client
