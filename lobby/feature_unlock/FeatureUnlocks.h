#pragma once

#include "state/Commands.h"

namespace game {

// Each feature unlocks after a number of turns or on a day of the login calendar, whichever comes first.

/// Whether the feature is unlocked. A feature without an unlock configuration always is.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid);
/// Returns which day of the login calendar unlocks the feature, counted from 1; 0 if no day does. The day differs
/// between the variants of an experiment.
std::int64_t UnlockDaysOf(const FeatureUnlockConfig& config);

/// Returns 0 if no more turns are needed, or if turns do not unlock the feature.
int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid);

/// Returns false until the player has claimed today's calendar day.
bool UnlocksTomorrow(const LivePlayer& player, int featureEtid, Time now);

} // namespace game
