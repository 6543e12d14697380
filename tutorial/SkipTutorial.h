#pragma once

#include "platform/core/Task.h"

namespace client {

/// The player knows the game. All lessons are over for good, a match against the computer waits for him at home, and
/// an open board leads there. Asks him first, if told to. Whether he did.
platform::Errand<bool> SkipTutorial(bool confirm);

} // namespace client
