#pragma once

#include "platform/core/Task.h"

namespace client {

/// Marks all lessons as complete, so that none starts again. If a lesson is running in an open match, the match stays
/// open. Otherwise the player returns to the home screen. All practice matches are then replaced with a new match
/// against a bot.
///
/// With `confirm`, asks the player first, and returns false if the player declines.
platform::DetachedTask<bool> SkipTutorial(bool confirm);

} // namespace client
