#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"

namespace client {

/// One score of the player on a board that is known by its name, such as "elo". The service keeps what was last told.
struct LeaderboardUpdate {
    std::string LeaderboardName;
    std::int64_t LeaderboardScore = 0;
};

/// Boards on which every player has one score, whatever event runs.
namespace Leaderboards {

/// So many from the top; none when the service does not tell.
platform::Task<std::optional<std::vector<EventLeaderboardMember>>> QueryTop(std::string board, int count);
/// The same around the player.
platform::Task<std::optional<std::vector<EventLeaderboardMember>>> QueryNeighborhood(std::string board, int count);
/// All in one request. Whether the service has them.
platform::Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates);

} // namespace Leaderboards
} // namespace client
