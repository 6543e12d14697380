#pragma once

#include "analytics/StatsVocabulary.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace client {

#define X(name) name,
enum class StatsAction { STATS_ACTIONS(X) };
enum class StatsProp { STATS_PROPS(X) };
enum class StatsUserProp { STATS_USER_PROPS(X) };
#undef X

std::string_view NameOf(StatsAction action);
std::string_view NameOf(StatsProp property);
std::string_view NameOf(StatsUserProp property);

using StatsValue = std::variant<std::int32_t, std::int64_t, float, double, std::string, bool>;
using StatsProps = std::map<StatsProp, StatsValue>;

/// Reports events to analytics. Does nothing if there is no analytics service.
struct Stats {
    static void Count(StatsAction action, StatsProps properties = {});
};

} // namespace client
