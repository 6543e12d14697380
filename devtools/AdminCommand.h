#pragma once

#include "state/Commands.h"

namespace game {

/// Adds to a counter.
PlayerCommand CreateTestCounterCommand(std::string counter, int incrementBy);
/// A negative amount takes.
PlayerCommand CreateResourceGrantCommand(int resourceEtid, int amount);
PlayerCommand CreateSetAdminCounterCommand(std::string counter, int value);
/// One of the actions that features have added; an unknown one changes nothing.
PlayerCommand CreateDevActionCommand(std::string name, int argument = 0, int secondArgument = 0);
void AddAdminCommand(CommandTable& commands);

} // namespace game
