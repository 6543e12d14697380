#pragma once

#include "state/Commands.h"

namespace game {

/// Creates a command that adds `incrementBy` to a counter.
PlayerCommand CreateTestCounterCommand(std::string counter, int incrementBy);
/// Creates a command that gives units of a resource, or takes them if the amount is negative.
PlayerCommand CreateResourceGrantCommand(int resourceEtid, int amount);
PlayerCommand CreateSetAdminCounterCommand(std::string counter, int value);
/// Creates a command that runs an action registered with DeveloperTools. Does nothing if the name is unknown.
PlayerCommand CreateDevActionCommand(std::string name, int argument = 0, int secondArgument = 0);
void AddAdminCommand(CommandTable& commands);

} // namespace game
