#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Resources that regenerate by some units per period, up to a limit. The time of the next units is saved with the
// player, so regeneration catches up after the game was closed.

/// Returns the units per period; 0 if `resourceEtid` is no resource.
int GetRegenerateAmount(const LivePlayer& player, int resourceEtid);
/// Whether the player has less than the limit.
bool IsRegenerating(const LivePlayer& player, int resourceEtid, Time now);
/// Whether the next units are due: the resource's timer has run out, or was never started.
bool IsRegenerationDue(const LivePlayer& player, int resourceEtid, Time now);
/// Returns the seconds until the next units; -1 if the resource is at its limit.
int GetSecondsUntilNextResource(const LivePlayer& player, int resourceEtid, Time now);
/// Returns when the resource reaches its limit, as if the current period began now.
Time GetResourceReachesMaxTime(const LivePlayer& player, int resourceEtid, Time now);

/// Grants the units that are due.
PlayerCommand CreateRegenerateResourcesCommand(const std::vector<int>& resources);
void AddRegeneratingResourceCommands(CommandTable& commands);

} // namespace game
