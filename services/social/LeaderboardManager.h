#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"

namespace client {

/// Parameters that select one of several leaderboards with the same name, such as that of a level.
using BoardParams = std::map<std::string, std::string>;

/// The player's score on a leaderboard, such as "elo". The service keeps the last one that was sent.
struct LeaderboardUpdate {
    std::string LeaderboardName;
    std::int64_t LeaderboardScore = 0;
    BoardParams LeaderboardParams = {};
};

/// Selects a part of a leaderboard.
struct LeaderboardQuery {
    std::string LeaderboardName;
    int QuerySize = 100;
    int QueryMin = 0;                   // the first place, from 0
    const char* QueryType = "QueryTop"; // or "QueryNeighborhood": the places around the player
    BoardParams LeaderboardParams = {};
};

/// Leaderboards with one score per player, independent of events.
namespace Leaderboards {

using Members = std::vector<EventLeaderboardMember>;

/// Sends all queries in one request. The results have the same order; none if it fails.
platform::Task<std::optional<std::vector<Members>>> PerformQuery(std::vector<LeaderboardQuery> queries);
/// Returns the first `count` members of a leaderboard.
platform::Task<std::optional<Members>> QueryTop(std::string board, int count);
/// Sends all scores in one request. Returns whether it succeeded.
platform::Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates);

} // namespace Leaderboards
} // namespace client
