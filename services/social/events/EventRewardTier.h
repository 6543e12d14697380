#pragma once

#include "app/util/Json.h"

namespace client {

/// What those get who end in certain places of a ranking, or reach so many points.
struct EventRewardTier {
    int TierNum = 0;                            // the best one is 0; -1 for one that was won
    int ThresholdType = 0;                      // of the service; the game only keeps it
    int StartThreshold = -1, EndThreshold = -1; // both belong to it
    std::string IconPrefab, IconPrefab2;
    bool HideQuantity = false;
    std::vector<game::Grant> Rewards;

    /// None for one that cannot be read; the log says why.
    static std::optional<EventRewardTier> Parse(int tierNum, const json::object& raw);
};

} // namespace client
