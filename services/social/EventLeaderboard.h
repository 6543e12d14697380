#pragma once

#include "app/util/Json.h"

namespace client {

/// One place in a ranking.
struct EventLeaderboardMember {
    std::int64_t PlayerId = 0; // a team's id in a ranking of teams
    int Rank = 0;              // 0 is the first place
    std::int64_t Score = 0;
};

/// A ranking as it was last loaded.
struct EventLeaderboard {
    std::vector<EventLeaderboardMember> Members; // the first place first
    std::optional<EventLeaderboardMember> Me;    // may stand further down than the last one who is listed
    platform::Time LoadedOn;                     // by the game's clock

    /// None for something that holds no ranking.
    static std::optional<EventLeaderboard> Parse(const json::object& raw, std::int64_t me);
};

} // namespace client
