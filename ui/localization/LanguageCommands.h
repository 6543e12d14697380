#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Creates a command that clears the boards prepared for a new player, because they depend on the language. Run it
/// after each change of language.
PlayerCommand CreateLanguageChangedCommand();
void AddLanguageCommands(CommandTable& commands);

} // namespace game
