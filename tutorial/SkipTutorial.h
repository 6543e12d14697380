#pragma once

#include "platform/core/Task.h"

namespace client {

/// Completes all lessons for good. If a lesson runs on an open board, its match continues. Otherwise the player returns
/// home, where a new match against the computer waits. With `confirm`, asks the player first and returns false on
/// refusal.
platform::DetachedTask<bool> SkipTutorial(bool confirm);

} // namespace client
