#pragma once

#include "platform/core/MainLoop.h"

namespace platform {

/// Whether there was any input within that time.
bool IsInUse(Seconds ago);
/// Counts as input, although nothing was touched: for example when a video was watched to its end.
void CountAsInput();
/// Forgets the input so far: IsInUse is false until there is more.
void ForgetInput();

} // namespace platform
