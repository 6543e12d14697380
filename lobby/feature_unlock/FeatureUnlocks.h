#pragma once

#include "state/Commands.h"

namespace game {

// Newcomers unlock features one after another: each after a number of turns or with a day of the login calendar,
// whichever comes first. Players who play little get them through the calendar. An unlocked feature stays unlocked,
// even if its record changes later.

/// Whether the feature is unlocked; always true without an unlock configuration.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid);
/// Returns the calendar day that unlocks the feature, from 1; 0 if none does. Depends on an experiment.
std::int64_t UnlockDaysOf(const FeatureUnlockConfig& config);

/// Returns how many turns are missing until the feature unlocks; 0 if turns do not unlock it.
int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid);

/// Whether tomorrow's calendar day unlocks the feature, even without any more turns.
bool UnlocksTomorrow(const LivePlayer& player, int featureEtid, Time now);

} // namespace game
