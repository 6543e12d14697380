#pragma once

#include "backend/Api.h"

namespace backend {

/// All that the caller has to know of matches: their kinds, his own part, his open and lately finished ones.
json::object DescribeMatches(const Call& call);
void AddMatchActions(Actions& actions);

} // namespace backend
