#pragma once

#include "state/Commands.h"

namespace game {

// Newcomers meet the game's features one after another: each opens after so many turns, or with a day of their login
// calendar, whichever comes first. So the calendar opens games for who plays little, and shuts none. What has opened
// stays open, whatever its record says later.

/// Whether the time has come. A feature without a configuration waits for nothing.
bool CheckFtueFeatureUnlocked(const LivePlayer& player, int featureEtid);
/// The calendar day that opens it, counted from 1, as an experiment has it; 0 for none.
std::int64_t UnlockDaysOf(const FeatureUnlockConfig& config);

/// After how many more turns it opens; 0 when turns do not open it.
int TurnsUntilUnlocked(const LivePlayer& player, int featureEtid);

/// Whether it opens tomorrow with the calendar, however little he plays until then.
bool OpensTomorrow(const LivePlayer& player, int featureEtid, Time now);

} // namespace game
