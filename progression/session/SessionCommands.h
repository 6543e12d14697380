#pragma once

#include "state/Commands.h"

namespace game {

// Commands that count sessions and the time played, and that reset the daily counters.

PlayerCommand CreateStartSessionCommand();
/// Adds the time since the last call, or since the start of the session, to the total time played.
PlayerCommand CreateBankSessionTimeCommand();
/// Starts a new day: resets all daily counters.
PlayerCommand CreateLogDAUCommand(int dayIndex);
void AddSessionCommands(CommandTable& commands);

} // namespace game
