#pragma once

#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventRewardTier.h"

namespace client {

/// The result of one season of the leagues for a player, with the prize.
struct LeagueReward {
    bool Claimed = false;
    int Season = 0;
    int Position = 0;                       // final position in the player's group, counted from 1
    std::string CompletedLeague, NewLeague; // ids of the league in that season and in the next one
    bool DidPromote = false, DidDemote = false;
    std::string Note;
    std::optional<EventRewardTier> Reward;
    std::optional<EventLeaderboard> FinalLeaderboard; // the final leaderboard of the player's group

    /// Parses a result. Returns none if the prize is invalid.
    static std::optional<LeagueReward> Parse(std::int64_t owningPlayer, const json::object& raw);
};

} // namespace client
