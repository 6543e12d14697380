#pragma once

#include "state/Commands.h"

namespace game {

/// Adds to a counter.
PlayerCommand CreateTestCounterCommand(std::string counter, int incrementBy);
/// A negative amount removes units of the resource.
PlayerCommand CreateResourceGrantCommand(int resourceEtid, int amount);
PlayerCommand CreateSetAdminCounterCommand(std::string counter, int value);
/// Runs an action that a feature has registered with DeveloperTools. An unknown name does nothing.
PlayerCommand CreateDevActionCommand(std::string name, int argument = 0, int secondArgument = 0);
void AddAdminCommand(CommandTable& commands);

} // namespace game
