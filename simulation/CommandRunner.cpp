#include "simulation/CommandRunner.h"

#include "platform/core/Log.h"

namespace game {

void CommandStamps::Stamp(PlayerCommand& command, Time gameTime) {
    PlayerCommandHeader& header = *command.mutable_header();
    header.Clear();
    header.set_sequence_id(next++);
    header.set_command_id(client::NewGuid());
    header.set_session_id(session);
    *header.mutable_created_on() = ToTimestamp(gameTime);
}

PlayerCommandResult RunCommand(const CommandTable& commands, LivePlayer& player, const PlayerCommand& command) {
    const PlayerCommandHeader& header = command.header();
    for (const ModelEvent& event : std::exchange(player.pendingEvents, {}))
        logger.Error("{} was raised outside a command and is discarded", CaseName(event));
    CommandScope scope{player, command, ToTime(header.created_on())};
    PlayerCommandResult result = commands.Execute(command, scope);

    *result.mutable_for_command() = header;
    CommandProcessedModelEvent processed;
    processed.set_command_id(header.command_id());
    player.Raise(std::move(processed), "PlayerCommand");
    for (ModelEvent& event : player.pendingEvents) {
        event.set_raised_by_command(header.command_id());
        *result.add_model_events() = std::move(event);
    }
    player.pendingEvents.clear();
    return result;
}

void DeliverEvents(LivePlayer& player, const std::vector<PlayerCommandResult>& results) {
    for (const PlayerCommandResult& result : results)
        for (const ModelEvent& event : result.model_events()) player.events.Deliver(event);
}

} // namespace game
