#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Creates the command that has to run after each change of language.
PlayerCommand CreateLanguageChangedCommand();
void AddLanguageCommands(CommandTable& commands);

} // namespace game
