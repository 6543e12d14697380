#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

#include <functional>

namespace client {

/// Lists the player's properties for analytics, without name and email address.
void DescribePlayerForAnalytics(const std::function<void(StatsUserProp, json::value)>& set);

} // namespace client
