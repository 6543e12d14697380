#pragma once

#include "app/util/Json.h"

namespace client {

/// When a player asked his team for help, and when he helped others; in Unix seconds.
struct TeamMemberState {
    struct History {
        std::vector<std::int64_t> RecentSends, RecentClicks;
    };
    std::map<std::string, History> StateByType; // by what was asked for, such as "CoinRequest"

    static TeamMemberState Parse(const json::object& raw);
};

} // namespace client
