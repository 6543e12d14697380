#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

#include <functional>

namespace client {

/// Calls `set` for the properties of the player, the account and the device that analytics receives. The name and the
/// email address stay empty.
void DescribePlayerForAnalytics(const std::function<void(StatsUserProp, json::value)>& set);

} // namespace client
