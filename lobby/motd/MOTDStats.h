#pragma once

#include "analytics/Stats.h"
#include "lobby/motd/MOTD.h"
#include "platform/scene/FieldTypes.h"

namespace client {

/// Returns the properties of a message that are sent to analytics.
inline StatsProps DescribeForStats(const MOTD& motd) {
    const auto nameOf = [](auto value) {
        return std::string(platform::NamesOfValues<decltype(value)>()[size_t(value)]);
    };
    return {{StatsProp::motd_id, motd.Id},
            {StatsProp::template_, nameOf(motd.Template)},
            {StatsProp::action_type, nameOf(motd.ActionType)},
            {StatsProp::action_url, motd.ActionUrl}};
}

} // namespace client
