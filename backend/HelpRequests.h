#pragma once

#include "backend/Api.h"

namespace backend {

/// Returns up to ten of the player's latest help requests: those that are still open, and older ones with a helper for
/// whom no reward was claimed.
json::array DescribeRequests(const Call& call, Id player);
/// Returns when the caller asked for help, and when the caller helped others, by request type. Covers the last week.
json::object DescribeHelpState(const Call& call);
/// Returns how often the player helped others in the last week.
Int CountRecentHelps(const Call& call, Id player);

void AddHelpActions(Actions& actions);

} // namespace backend
