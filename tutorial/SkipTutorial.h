#pragma once

#include "platform/core/Task.h"

namespace client {

/// Marks all lessons as complete. With `confirm`, asks the player first, and returns false if the player declines.
platform::DetachedTask<bool> SkipTutorial(bool confirm);

} // namespace client
