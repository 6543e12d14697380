#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Enqueued after each change of language.
PlayerCommand CreateLanguageChangedCommand();
void AddLanguageCommands(CommandTable& commands);

} // namespace game
