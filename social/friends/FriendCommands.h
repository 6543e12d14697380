#pragma once

#include "state/Commands.h"

namespace game {

// What the player's record holds about friends. The service keeps the list itself: the players whom this one follows.

/// Records that this player was suggested as a friend, which happens once.
PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId);
/// Makes a bot ask to be a friend some hours from now.
PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId);
/// Records that the player has just played against a friend.
PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId);
void AddFriendCommands(CommandTable& commands);

/// Whether `one` was met later than `other`, to sort players by it. Players never met come last.
bool WasMetLater(const Player& player, std::int64_t one, std::int64_t other);
/// Returns how many bots may ask to be a friend.
int CountPossibleBotOffers(const LivePlayer& player);

} // namespace game
