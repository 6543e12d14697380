#pragma once

#include "backend/Api.h"

namespace backend {

/// What a game may say of a player's progress, and a team ask for. Far above anybody's: games count the levels of a
/// whole team in 32 bits.
constexpr Id highestLevel = 1'000'000;

/// What the reader may know of a player. Empty for an id that nobody has.
std::optional<json::object> DescribePlayer(World& world, Id player, Id reader);
json::object DescribePlayers(World& world, const std::vector<Id>& players, Id reader);

/// Games keep the profiles that they have seen. Friends, opponents and team mates who are there ask for his anew.
void TellWhoKnows(const Call& call, Id player);

/// The player's account at a social network, if it is linked.
std::optional<json::object> DescribeNetworkUser(World& world, Id player);

/// The computers that play when nobody else is there.
std::vector<Id> BotPlayers();
bool IsBot(Id player);
void AddBots(Database& data);

} // namespace backend
