#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Resources that come back by themselves, some units per period, until the player has enough. The moment of the next
// units is saved with the player, so what is due while the game is closed is given when it opens.

/// Units per period; 0 for what is no resource.
int GetRegenerateAmount(const LivePlayer& player, int resourceEtid);
/// Whether the player has less than regeneration would give.
bool IsRegenerating(const LivePlayer& player, int resourceEtid, Time now);
/// Whether the clock of this resource has run out, or was never started.
bool IsRegenerationDue(const LivePlayer& player, int resourceEtid, Time now);
/// -1 when the player has enough.
int GetSecondsUntilNextResource(const LivePlayer& player, int resourceEtid, Time now);
/// As if the current period began now.
Time GetResourceReachesMaxTime(const LivePlayer& player, int resourceEtid, Time now);

/// Gives what is due of these resources.
PlayerCommand CreateRegenerateResourcesCommand(const std::vector<int>& resources);
void AddRegeneratingResourceCommands(CommandTable& commands);

} // namespace game
