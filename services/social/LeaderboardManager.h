#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"

namespace client {

/// Parameters that distinguish leaderboards with the same name. For example, each level has a leaderboard of its own.
using BoardParams = std::map<std::string, std::string>;

/// The player's new score on a leaderboard, such as "elo". It replaces the previous one.
struct LeaderboardUpdate {
    std::string LeaderboardName;
    std::int64_t LeaderboardScore = 0;
    BoardParams LeaderboardParams = {};
};

/// A request for a range of places in a leaderboard.
struct LeaderboardQuery {
    std::string LeaderboardName;
    int QuerySize = 100;
    int QueryMin = 0;                   // the first place to return, counted from 0
    const char* QueryType = "QueryTop"; // "QueryNeighborhood" returns the places around the player instead
    BoardParams LeaderboardParams = {};
};

/// Leaderboards that do not belong to an event. A player has one score on each of them.
namespace Leaderboards {

using Members = std::vector<EventLeaderboardMember>;

/// Sends all queries in one request. Returns their results in the same order, or none if the request fails.
platform::Task<std::optional<std::vector<Members>>> PerformQuery(std::vector<LeaderboardQuery> queries);
/// Returns the first `count` members of a leaderboard.
platform::Task<std::optional<Members>> QueryTop(std::string leaderboard, int count);
/// Sends all scores in one request. Returns whether it succeeded.
platform::Task<bool> UpdateScores(std::vector<LeaderboardUpdate> updates);

} // namespace Leaderboards
} // namespace client
