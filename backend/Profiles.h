#pragma once

#include "backend/Api.h"

namespace backend {

/// Maximum level that clients may report, and teams require. It is far above real levels, but low enough that clients
/// can add up a whole team's in 32 bits.
constexpr Int maxLevel = 1'000'000;

/// Returns the profile as the reader may see it. Returns none for an unknown id.
std::optional<json::object> DescribePlayer(ServiceContext& context, Id player, Id reader);
json::object DescribePlayers(ServiceContext& context, const std::vector<Id>& players, Id reader);

/// Tells the clients of connected friends, opponents and team mates to reload the player's profile, which they cache.
void NotifyContacts(const Call& call, Id player);

void AddProfileActions(Actions& actions);

} // namespace backend
