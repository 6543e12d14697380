#pragma once

#include "app/util/Guid.h"
#include "state/Commands.h"

namespace game {

/// Stamps commands in the order in which they come.
class CommandStamps {
public:
    CommandStamps() : session(client::NewGuid()) {}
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
