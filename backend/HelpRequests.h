#pragma once

#include "backend/Api.h"

namespace backend {

/// A member's open or unclaimed help requests.
json::array DescribeRequests(const Call& call, Id player);
/// When the caller asked for help and gave it within a week, by request type.
json::object DescribeHelpState(const Call& call);
/// How often the player helped within a week.
Int CountRecentHelps(const Call& call, Id player);

void AddHelpActions(Actions& actions);

} // namespace backend
