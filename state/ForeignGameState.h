#pragma once

#include "state/LivePlayer.h"

namespace game {

class CommandTable;

// Strings by key that another game or service stores in this player's record. This game does not use them.

/// Replaces all entries.
PlayerCommand CreateSetForeignGameStateCommand(const std::map<std::string, std::string>& map);
PlayerCommand CreateSetForeignGameStateKeyCommand(std::string key, std::string value);
void AddForeignGameStateCommands(CommandTable& commands);

} // namespace game
