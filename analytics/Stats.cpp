#include "analytics/Stats.h"

#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"

namespace client {

#define X(name) #name,
std::string_view NameOf(StatsAction action) {
    static constexpr std::string_view names[] = {STATS_ACTIONS(X)};
    return names[int(action)];
}
std::string_view NameOf(StatsProp property) {
    static constexpr std::string_view names[] = {STATS_PROPS(X)};
    // The enum value ends in "_", since `template` is a C++ keyword.
    return property == StatsProp::template_ ? "template" : names[int(property)];
}
std::string_view NameOf(StatsUserProp property) {
    static constexpr std::string_view names[] = {STATS_USER_PROPS(X)};
    return names[int(property)];
}
#undef X

void Stats::Count(StatsAction action, StatsProps properties) {
    if (ServiceLocator::Analytics) ServiceLocator::Analytics->Count(action, properties);
}

} // namespace client
