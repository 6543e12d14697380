#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

#include <functional>

namespace client {

/// Calls `set` for each property of the player that analytics receives. The name and email address are not included.
void DescribePlayerForAnalytics(const std::function<void(StatsUserProp, json::value)>& set);

} // namespace client
