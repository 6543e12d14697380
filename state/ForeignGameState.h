#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Texts that another game or service stores in this player's record, each under a key. This game does not use them.

/// Creates a command that replaces all these strings.
PlayerCommand CreateSetForeignGameStateCommand(const std::map<std::string, std::string>& map);
PlayerCommand CreateSetForeignGameStateKeyCommand(std::string key, std::string value);
void AddForeignGameStateCommands(CommandTable& commands);

} // namespace game
