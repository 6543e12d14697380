#pragma once

#include "platform/core/Task.h"
#include "services/social/matches/Match.h"

namespace client {

/// Brings matches with others that ended without the player into his record. With `isTold` he knows how they ended,
/// else their results go on waiting for him.
platform::Errand<void> SettleMatches(std::vector<Match> matches, bool isTold);

} // namespace client
