#pragma once

#include "state/Commands.h"

namespace game {

// What the game remembers of friends. Who they are the service knows: those whom the player follows.

/// The player was asked whether he wants him as a friend, which happens once.
PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId);
/// A computer player will ask to be a friend, some hours from now.
PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId);
/// The player has just played with him.
PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId);
void AddFriendCommands(CommandTable& commands);

/// For sorting: whom the player has met last comes first; the rest stay in their order.
bool WasMetLater(const Player& player, std::int64_t one, std::int64_t other);
/// How many computers may ask, each after its own time.
int CountPossibleBotOffers(const LivePlayer& player);

} // namespace game
