#pragma once

#include "state/Commands.h"

namespace game {

// Rules for unlocking features. New players unlock them one after another. Each feature unlocks after a number of turns
// or on a day of the login calendar, whichever comes first, so that players with few turns get all features too. An
// unlocked feature stays unlocked, even if its content record changes later.

/// Whether the feature is unlocked. A feature without an unlock configuration always is.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid);
/// Returns which day of the login calendar unlocks the feature, counted from 1; 0 if no day does. The day differs
/// between the variants of an experiment.
std::int64_t UnlockDaysOf(const FeatureUnlockConfig& config);

/// Returns how many more turns the player must take to unlock the feature; 0 if none are missing, or if turns do not
/// unlock it.
int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid);

/// Whether the next day of the login calendar unlocks the feature, and the player can claim that day tomorrow. So this
/// returns false until the player has claimed today's calendar day.
bool UnlocksTomorrow(const LivePlayer& player, int featureEtid, Time now);

} // namespace game
