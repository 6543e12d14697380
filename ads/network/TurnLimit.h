#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How many turns a player has free each day.
struct TurnLimitBucket {
    int Tenure = 0;              // the days of play from which it counts
    int DailyTurnsThreshold = 0; // 0: as many as he likes
    int Recharge = 0;            // turns that a video brings
};

struct TurnLimitResult {
    bool ViewRequired = false;     // the next turn costs a video
    bool NearViewRequired = false; // or the one after it
    bool ShowTurnCount = false;    // the offer names how many turns a video brings
    std::optional<TurnLimitBucket> BucketApplied;
    platform::Time ResetTime; // when there are free turns again
};

/// What a player may do before he has to watch a video: as the makers set it for all, or an experiment for some.
class TurnLimits {
public:
    void Load(const json::object& section);

    TurnLimitResult GetRewardedTurnVideoLimit(const game::LivePlayer& player, platform::Time now) const;
    /// How many matches he may have open; none while there is no limit.
    std::optional<int> MostMatches() const {
        return isForMatches ? std::optional(rewardedVideoMaxMatches) : std::nullopt;
    }

private:
    bool isForTurns = false, isForMatches = false;
    int rewardedVideoMaxMatches = 10'000;
    std::vector<TurnLimitBucket> buckets;
};

} // namespace client
