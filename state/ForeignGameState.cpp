#include "state/ForeignGameState.h"

#include "platform/core/Log.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateSetForeignGameStateCommand(const std::map<std::string, std::string>& map) {
    SetForeignGameStateCommand payload;
    payload.mutable_map()->insert(map.begin(), map.end());
    return Command(std::move(payload));
}
PlayerCommand CreateSetForeignGameStateKeyCommand(std::string key, std::string value) {
    SetForeignGameStateKeyCommand payload;
    payload.set_key(std::move(key));
    payload.set_value(std::move(value));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetForeignGameStateCommand& command, CommandScope& scope) {
    logger.Info("Processing foreign game state command");
    *scope.player.record.mutable_foreign_game_state()->mutable_map() = command.map();
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const SetForeignGameStateKeyCommand& command, CommandScope& scope) {
    logger.Info("Processing foreign game state key command {} : {}", command.key(), command.value());
    (*scope.player.record.mutable_foreign_game_state()->mutable_map())[command.key()] = command.value();
    return OkResult();
}

void AddForeignGameStateCommands(CommandTable& commands) {
    commands.Add<SetForeignGameStateCommand>();
    commands.Add<SetForeignGameStateKeyCommand>();
}

} // namespace game
