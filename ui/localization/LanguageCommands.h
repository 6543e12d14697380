#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Enqueued by the account screens along with a change of language.
PlayerCommand CreateLanguageChangedCommand();
void AddLanguageCommands(CommandTable& commands);

} // namespace game
