#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"

#include <functional>

namespace client {

/// What analytics knows about the player besides what he does. Name and e-mail stay here.
void DescribePlayerForAnalytics(const std::function<void(StatsUserProp, json::value)>& set);

} // namespace client
