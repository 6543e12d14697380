#pragma once

#include "app/util/Json.h"

namespace client {

/// An entry of a leaderboard.
struct EventLeaderboardMember {
    std::int64_t PlayerId = 0; // in a leaderboard of teams, the id of the team
    int Rank = 0;              // counted from 0, which is the first place
    std::int64_t Score = 0;
};

/// A leaderboard in the state in which it was last loaded.
struct EventLeaderboard {
    std::vector<EventLeaderboardMember> Members; // sorted by rank, beginning with the first place
    std::optional<EventLeaderboardMember> Me;    // the player's entry; may rank below the last entry in `Members`
    platform::Time LoadedOn;                     // game time at which it was loaded

    /// Parses a leaderboard. Returns none if `raw` contains no leaderboard.
    static std::optional<EventLeaderboard> Parse(const json::object& raw, std::int64_t me);
};

} // namespace client
