#pragma once

#include "simulation/Commands.h"

namespace game {

/// A random id such as "0b5fc2f0-2f0d-4c1e-9d3e-0f6f4f0a7c11".
std::string NewGuid();

/// Stamps commands in the order in which they come.
class CommandStamps {
public:
    CommandStamps() : session(NewGuid()) {}
    void Stamp(PlayerCommand& command, Time gameTime);

private:
    std::string session;
    int next = 0;
};

/// Runs one stamped command against the player. The result carries its header and the events it raised, of which the
/// last says that the command was processed.
PlayerCommandResult RunCommand(const CommandTable& commands, LivePlayer& player, const PlayerCommand& command);

/// Tells everybody what the commands of a batch raised, in order.
void DeliverEvents(LivePlayer& player, const std::vector<PlayerCommandResult>& results);

} // namespace game
