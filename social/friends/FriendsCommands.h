#pragma once

#include "state/Commands.h"

namespace game {

/// This player was offered as a friend; that happens once.
PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId);
/// The player did something together with a friend.
PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId);
/// A computer player will offer its friendship some hours later.
PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId);
void AddFriendsCommands(CommandTable& commands);

} // namespace game
