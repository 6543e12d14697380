#pragma once

#include "state/Commands.h"

namespace game {

// How long and how often the player plays, and what begins anew each day.

PlayerCommand CreateStartSessionCommand();
/// Adds the time since the session began, or was last banked.
PlayerCommand CreateBankSessionTimeCommand();
/// The first start of a new game day: sets back whatever is counted by the day.
PlayerCommand CreateLogDAUCommand(int dayIndex);
void AddSessionCommands(CommandTable& commands);

} // namespace game
