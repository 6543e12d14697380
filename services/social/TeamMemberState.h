#pragma once

#include "app/util/Json.h"

namespace client {

/// When a player asked the team for help, and when the player helped others; in Unix seconds.
struct TeamMemberState {
    struct History {
        std::vector<std::int64_t> RecentSends, RecentClicks;
    };
    std::map<std::string, History> StateByType; // by request type, such as "CoinRequest"

    static TeamMemberState Parse(const json::object& raw);
};

} // namespace client
