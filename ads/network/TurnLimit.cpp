#include "ads/network/TurnLimit.h"

#include "platform/core/Log.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/PuzzleDates.h"

namespace client {

using platform::Time;

namespace {

const platform::Log limitsLog("client.TurnLimits");

/// Returns the limits for a variant of the experiment "turns_rv".
std::vector<TurnLimitBucket> GetBucketsOfVariant(int variant) {
    switch (variant) {
    case 1: return {{1, 30, 10}, {2, 20, 10}, {5, 15, 5}};
    case 2:
    case 3: return {{0, 15, 10}};
    default: return {};
    }
}

} // namespace

void TurnLimits::Load(const json::object& section) {
    limitsMatches = SafeGetBool(section, "RewardedVideoMaxMatchesEnabled");
    limitsTurns = SafeGetBool(section, "RewardedVideoTurnLimitsEnabled");
    rewardedVideoMaxMatches = SafeGetInt(section, "RewardedVideoMaxMatches", 10'000);
    buckets.clear();
    const json::array* list = SafeGetList(section, "RewardedVideoTurnLimits");
    for (const json::value& entry : list ? *list : json::array()) {
        const json::object* bucket = entry.if_object();
        if (!bucket) continue;
        if (const int tenure = SafeGetInt(*bucket, "Tenure", -1); tenure >= 0)
            buckets.push_back({tenure, SafeGetInt(*bucket, "DailyTurnsThreshold"), SafeGetInt(*bucket, "Recharge")});
        else
            limitsLog.Error("Failed to parse RV turn limit bucket, tenure was missing");
    }
}

TurnLimitResult TurnLimits::GetRewardedTurnVideoLimit(const game::LivePlayer& player, Time now) const {
    TurnLimitResult result;
    const int variant = game::GetExperimentVariant(player, ExperimentNames::TurnsRv);
    if ((variant <= 0 && !limitsTurns) || game::AreAdsDisabled(player) || IsAdFree(player, now) ||
        !game::FeatureHooks::IsRewardedVideoAvailable())
        return result;
    for (const TurnLimitBucket& bucket : variant > 0 ? GetBucketsOfVariant(variant) : buckets)
        if (bucket.Tenure <= player.record.dau_count()) result.BucketApplied = bucket;
    result.ShowTurnCount = variant == 3;
    if (!result.BucketApplied || result.BucketApplied->DailyTurnsThreshold <= 0) return result;
    const int remaining = result.BucketApplied->DailyTurnsThreshold - player.record.rv_daily_turns();
    result.NearViewRequired = remaining <= 1;
    result.ViewRequired = remaining <= 0;
    if (result.ViewRequired) result.ResetTime = game::NextLocalMidnight(now);
    return result;
}

} // namespace client
