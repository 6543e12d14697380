#pragma once

#include "state/Commands.h"

namespace game {

// Commands that count sessions and the time played, and that reset the daily counters.

PlayerCommand CreateStartSessionCommand();
/// Adds the time since the last call, or since the start of the session, to the time played today and in total.
PlayerCommand CreateBankSessionTimeCommand();
/// Starts a new day: counts the day, and resets the daily counters.
PlayerCommand CreateLogDAUCommand(int dayIndex);
void AddSessionCommands(CommandTable& commands);

} // namespace game
