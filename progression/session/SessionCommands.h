#pragma once

#include "state/Commands.h"

namespace game {

// Commands that count sessions and play time, and reset the daily counters.

PlayerCommand CreateStartSessionCommand();
/// Adds the time since the last such command, or since the session began, to the play time.
PlayerCommand CreateBankSessionTimeCommand();
/// Starts a new day: resets all daily counters.
PlayerCommand CreateLogDAUCommand(int dayIndex);
void AddSessionCommands(CommandTable& commands);

} // namespace game
