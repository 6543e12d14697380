#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// A daily limit on turns without a video. Of the buckets whose `Tenure` the player has reached, the last one applies.
struct TurnLimitBucket {
    int Tenure = 0;              // days of play from which the bucket applies
    int DailyTurnsThreshold = 0; // free turns per day; 0: no limit
    int Recharge = 0;            // turns that a video brings
};

struct TurnLimitResult {
    bool ViewRequired = false;     // the next turn costs a video
    bool NearViewRequired = false; // the next turn or the one after it costs a video
    bool ShowTurnCount = false;    // the offer names how many turns a video brings
    std::optional<TurnLimitBucket> BucketApplied;
    platform::Time ResetTime; // when there are free turns again
};

/// Limits the turns and matches without a video. The limits come from the remote configuration, or from an experiment.
class TurnLimits {
public:
    void Load(const json::object& section);

    TurnLimitResult GetRewardedTurnVideoLimit(const game::LivePlayer& player, platform::Time now) const;
    /// Maximum number of open matches; empty if there is no limit.
    std::optional<int> MaxMatches() const {
        return limitsMatches ? std::optional(rewardedVideoMaxMatches) : std::nullopt;
    }

private:
    bool limitsTurns = false, limitsMatches = false;
    int rewardedVideoMaxMatches = 10'000;
    std::vector<TurnLimitBucket> buckets;
};

} // namespace client
