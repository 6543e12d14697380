#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns the player's latest help requests, at most ten, the newest first. Omits expired requests, unless the player
/// can still claim a reward for received help.
json::array DescribeRequests(const Call& call, Id player);
/// Returns, for each type of request, the times at which the caller asked for help and helped others in the last week.
json::object DescribeHelpState(const Call& call);
/// Returns how often the player helped others in the last week.
Int CountRecentHelps(const Call& call, Id player);

void AddHelpActions(Actions& actions);

} // namespace backend
