#pragma once

#include "app/util/Json.h"

namespace client {

/// An entry of a leaderboard.
struct EventLeaderboardMember {
    std::int64_t PlayerId = 0; // a team's id in a leaderboard of teams
    int Rank = 0;              // 0 is the first place
    std::int64_t Score = 0;
};

/// A leaderboard as it was last loaded.
struct EventLeaderboard {
    std::vector<EventLeaderboardMember> Members; // the first place first
    std::optional<EventLeaderboardMember> Me;    // may be below the last listed member
    platform::Time LoadedOn;                     // by the game's clock

    /// None if `raw` contains no leaderboard.
    static std::optional<EventLeaderboard> Parse(const json::object& raw, std::int64_t me);
};

} // namespace client
