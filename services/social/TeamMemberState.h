#pragma once

#include "app/util/Json.h"

namespace client {

/// The times at which a player asked the team for help (`RecentSends`) and helped others (`RecentClicks`), as Unix
/// times in seconds.
struct TeamMemberState {
    struct History {
        std::vector<std::int64_t> RecentSends, RecentClicks;
    };
    std::map<std::string, History> StateByType; // key: type of the help request, such as "CoinRequest"

    static TeamMemberState Parse(const json::object& raw);
};

} // namespace client
