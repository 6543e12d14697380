#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Resources that regenerate a number of units in each period, up to a limit. The time at which the next units are due
// is saved. So the player also receives the units for the time in which the game was closed.

/// Returns the units per period; 0 if `resourceEtid` is no resource.
int GetRegenerateAmount(const LivePlayer& player, int resourceEtid);
/// Whether the player has less of the resource than its limit.
bool IsRegenerating(const LivePlayer& player, int resourceEtid, Time now);
/// Whether the resource is below its limit and its timer has expired or was never started.
/// CreateRegenerateResourcesCommand then grants units or starts the timer.
bool IsRegenerationDue(const LivePlayer& player, int resourceEtid, Time now);
/// Returns the seconds until the next units are due, or a negative number if they are overdue. Returns 0 if the timer
/// was never started, and -1 if the resource is at its limit.
int GetSecondsUntilNextResource(const LivePlayer& player, int resourceEtid, Time now);
/// Returns when the resource reaches its limit. Assumes that the current period starts now.
Time GetResourceReachesMaxTime(const LivePlayer& player, int resourceEtid, Time now);

/// Grants the units that are due, and starts the timers for the next ones.
PlayerCommand CreateRegenerateResourcesCommand(const std::vector<int>& resources);
void AddRegeneratingResourceCommands(CommandTable& commands);

} // namespace game
