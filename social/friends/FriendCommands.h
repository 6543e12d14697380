#pragma once

#include "state/Commands.h"

namespace game {

// Commands for the friends data in the player's record; the service stores the list of friends itself.

/// Records that another player was suggested as a friend, because each player is suggested only once.
PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId);
/// Schedules a friend request from a bot, some hours from now.
PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId);
/// Records that the player has just played with another player, or has added them as a friend.
PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId);
void AddFriendCommands(CommandTable& commands);

/// Whether the player has met `one` more recently than `other`. Used to sort players; those never met come last.
bool WasMetMoreRecently(const Player& player, std::int64_t one, std::int64_t other);
/// Returns the maximum number of bots that may send the player a friend request.
int MaxBotFriendRequests(const LivePlayer& player);

} // namespace game
