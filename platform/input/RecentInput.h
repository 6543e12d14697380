#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether there was any input within that time.
bool HadInputWithin(Seconds ago);
/// Counts this moment as input. Also called when nothing was touched, for example after a video was watched to its end.
void RecordInput();
/// Forgets the input so far: HadInputWithin is false until there is more.
void ResetLastInput();

} // namespace platform
