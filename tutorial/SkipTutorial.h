#pragma once

#include "platform/core/Task.h"

namespace client {

/// Marks all lessons as complete. If a lesson is running on an open board, the match continues. Otherwise, deletes all
/// practice matches and begins a new one. With `confirm`, asks the player first, and returns false if the player
/// declines.
platform::DetachedTask<bool> SkipTutorial(bool confirm);

} // namespace client
