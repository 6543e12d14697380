#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns up to ten help requests of the player, the latest first. Includes open requests, and expired ones with a
/// helper whose help the player has not exchanged for a reward yet.
json::array DescribeRequests(const Call& call, Id player);
/// Returns when the caller asked for help, and when the caller helped others, by request type. Covers the last week.
json::object DescribeHelpState(const Call& call);
/// Returns how often the player helped others in the last week.
Int CountRecentHelps(const Call& call, Id player);

void AddHelpActions(Actions& actions);

} // namespace backend
