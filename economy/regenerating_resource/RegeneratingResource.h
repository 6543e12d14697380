#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Resources that regenerate a number of units in each period, up to a limit.

/// Returns the units per period; 0 if `resourceEtid` is no resource.
int GetRegenerateAmount(const LivePlayer& player, int resourceEtid);
/// Whether the player has less of the resource than its limit.
bool IsRegenerating(const LivePlayer& player, int resourceEtid, Time now);
/// Whether the resource is below its limit and its timer has expired or was never started.
/// CreateRegenerateResourcesCommand then grants units or starts the timer.
bool IsRegenerationDue(const LivePlayer& player, int resourceEtid, Time now);
/// Returns the seconds until the next units are due. Returns 0 or less if the timer has expired or was never started,
/// or if the resource is full.
int GetSecondsUntilNextResource(const LivePlayer& player, int resourceEtid, Time now);
/// Returns when the resource reaches its limit. Assumes that the current period starts now.
Time GetResourceReachesMaxTime(const LivePlayer& player, int resourceEtid, Time now);

/// Grants the units that are due, and starts the timers for the next ones.
PlayerCommand CreateRegenerateResourcesCommand(const std::vector<int>& resources);
void AddRegeneratingResourceCommands(CommandTable& commands);

} // namespace game
