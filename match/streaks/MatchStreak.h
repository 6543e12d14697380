#pragma once

#include "platform/core/Task.h"

#include <string>

namespace client {

/// Whether a lost streak of this difficulty can still be restored.
bool CanKeepStreak(const std::string& difficulty);
/// Whether the lost streak is so long that the offer to restore it ignores the limit on prompts.
bool IsStreakLong(const std::string& difficulty);
/// Offers to restore the lost streak. Returns whether the streak was restored. With `lastChance`, a player who declines
/// loses the streak for good.
platform::Task<bool> OfferToKeepStreak(std::string difficulty, bool lastChance);

} // namespace client
