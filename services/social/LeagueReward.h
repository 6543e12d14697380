#pragma once

#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventRewardTier.h"

namespace client {

/// How one season of the leagues ended for a player.
struct LeagueReward {
    bool Claimed = false;
    int Season = 0;
    int Position = 0;                       // in the group, from 1
    std::string CompletedLeague, NewLeague; // ids of their tiers
    bool DidPromote = false, DidDemote = false;
    std::string Note;
    std::optional<EventRewardTier> Reward;
    std::optional<EventLeaderboard> FinalLeaderboard; // of the whole group

    /// None if the prize is malformed.
    static std::optional<LeagueReward> Parse(std::int64_t owningPlayer, const json::object& raw);
};

} // namespace client
