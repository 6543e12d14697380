#pragma once

#include "app/util/Guid.h"
#include "state/Commands.h"

namespace game {

/// Fills the headers of commands: sequence number, ids and game time.
class CommandStamps {
public:
    CommandStamps() : session(client::NewGuid()) {}
    void Stamp(PlayerCommand& command, Time gameTime);

private:
    std::string session;
    int next = 0;
};

/// Executes one command. The caller has to fill in the command's header first.
PlayerCommandResult RunCommand(const CommandTable& commands, LivePlayer& player, const PlayerCommand& command);

/// Delivers the events of a batch of commands to their subscribers, in order.
void DeliverEvents(LivePlayer& player, const std::vector<PlayerCommandResult>& results);

} // namespace game
