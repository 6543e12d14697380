#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// A daily limit of turns, for players who have played on at least `Tenure` days. If several limits apply to a player,
/// the last one in the list is used.
struct TurnLimitBucket {
    int Tenure = 0;              // in days of play
    int DailyTurnsThreshold = 0; // number of free turns per day; 0 for no limit
    int Recharge = 0;            // number of turns that the player gets for a video
};

struct TurnLimitResult {
    bool ViewRequired = false;     // whether the player must watch a video before the next turn
    bool NearViewRequired = false; // whether the player must watch a video before one of the next two turns
    bool ShowTurnCount = false;    // whether the offer tells how many turns a video gives
    std::optional<TurnLimitBucket> BucketApplied;
    platform::Time ResetTime; // when the player has free turns again; set only if `ViewRequired` is true
};

/// Limits how many turns and matches a player can play without watching a video. The remote configuration or an
/// experiment sets the limits.
class TurnLimits {
public:
    void Load(const json::object& section);

    TurnLimitResult GetRewardedTurnVideoLimit(const game::LivePlayer& player, platform::Time now) const;
    /// Number of open matches from which the player must watch a video to begin another one; none if there is no limit.
    std::optional<int> MaxFreeMatches() const {
        return limitsMatches ? std::optional(rewardedVideoMaxMatches) : std::nullopt;
    }

private:
    bool limitsTurns = false, limitsMatches = false;
    int rewardedVideoMaxMatches = 10'000;
    std::vector<TurnLimitBucket> buckets;
};

} // namespace client
