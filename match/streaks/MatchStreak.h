#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Whether a streak of matches of this difficulty was lost that can be kept still.
bool CanKeepStreak(const std::string& difficulty);
/// Whether that was so long that he is asked in any case.
bool IsStreakLong(const std::string& difficulty);
/// Offers it, for coins or a video. The last chance, an experiment: whoever lets it go then has lost it
/// for good. Whether he kept it.
platform::Task<bool> OfferToKeepStreak(std::string difficulty, bool lastChance);

} // namespace client
