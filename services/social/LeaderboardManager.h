#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"

namespace client {

/// Which board of a family is meant: that of each level is told by the level's name.
using BoardParams = std::map<std::string, std::string>;

/// One score of the player on a board that is known by its name, such as "elo". The service keeps what was last told.
struct LeaderboardUpdate {
    std::string LeaderboardName;
    std::int64_t LeaderboardScore = 0;
    BoardParams LeaderboardParams = {};
};

/// A part of a board.
struct LeaderboardQuery {
    std::string LeaderboardName;
    int QuerySize = 100;
    int QueryMin = 0;                   // the first place that is wanted, from 0
    const char* QueryType = "QueryTop"; // or "QueryNeighborhood": so many around the player
    BoardParams LeaderboardParams = {};
};

/// Boards on which every player has one score, whatever event runs.
namespace Leaderboards {

using Members = std::vector<EventLeaderboardMember>;

/// In one request, and answered in the same order; none when the service does not tell.
platform::Task<std::optional<std::vector<Members>>> PerformQuery(std::vector<LeaderboardQuery> queries);
/// So many members of a ranking, from the top.
platform::Task<std::optional<Members>> QueryTop(std::string board, int count);
/// All in one request. Whether the service has them.
platform::Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates);

} // namespace Leaderboards
} // namespace client
