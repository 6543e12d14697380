#pragma once

#include "backend/Api.h"

namespace backend {

/// What everybody may know of a player; his own profile says more. Empty for an id that nobody has.
std::optional<json::object> DescribePlayer(World& world, Id player, bool isOwn = false);
json::object DescribePlayers(World& world, const std::vector<Id>& players);

/// The player's account at a social network, if it is linked.
std::optional<json::object> DescribeNetworkUser(World& world, Id player);

/// Those who play when nobody else is there.
std::vector<Id> BotPlayers();
bool IsBot(Id player);
void AddBots(Database& data);

} // namespace backend
