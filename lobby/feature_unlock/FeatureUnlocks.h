#pragma once

#include "state/Commands.h"

namespace game {

// Each feature unlocks after a number of turns or on a day of the login calendar, whichever comes first.

/// Whether the feature is unlocked. A feature without an unlock configuration is always unlocked.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid);
/// Returns which day of the login calendar unlocks the feature, counted from 1; 0 if no day does. The day differs
/// between the variants of an experiment.
std::int64_t UnlockDayOf(const FeatureUnlockConfig& config);

/// Returns the number of turns that the player still has to take to unlock the feature. Returns 0 if turns do not
/// unlock it.
int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid);

/// Whether tomorrow's day of the login calendar unlocks the feature. Returns false until the player has claimed today's
/// day.
bool UnlocksTomorrow(const LivePlayer& player, int featureEtid, Time now);

} // namespace game
