#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Texts by key that another game or service keeps with this player. Nobody here reads them.

/// Replaces all of them.
PlayerCommand CreateSetForeignGameStateCommand(const std::map<std::string, std::string>& map);
PlayerCommand CreateSetForeignGameStateKeyCommand(std::string key, std::string value);
void AddForeignGameStateCommands(CommandTable& commands);

} // namespace game
