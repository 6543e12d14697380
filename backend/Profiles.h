#pragma once

#include "backend/Api.h"

namespace backend {

/// Maximum level of a player. It is low enough that clients can add up the levels of a whole team in 32 bits.
constexpr Int maxLevel = 1'000'000;

/// Returns the profile as the reader may see it. Returns none for an unknown id.
std::optional<json::object> DescribePlayer(ServiceContext& context, Id player, Id reader);
json::object DescribePlayers(ServiceContext& context, const std::vector<Id>& players, Id reader);

/// Notifies the player's followers, opponents and team members who are online. Their clients then reload the player's
/// profile, which they cache.
void NotifyContacts(const Call& call, Id player);

void AddProfileActions(Actions& actions);

} // namespace backend
