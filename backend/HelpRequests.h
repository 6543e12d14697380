#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns up to ten of a member's latest help requests: open ones, and those with a helper who is not marked as
/// claimed.
json::array DescribeRequests(const Call& call, Id player);
/// Returns when the caller asked for help, and when the caller helped others, by request type. Covers the last week.
json::object DescribeHelpState(const Call& call);
/// Returns how often the player helped others in the last week.
Int CountRecentHelps(const Call& call, Id player);

void AddHelpActions(Actions& actions);

} // namespace backend
