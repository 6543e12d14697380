#pragma once

#include "app/util/Json.h"

namespace client {

/// A prize for certain positions in a leaderboard, or for a number of points.
struct EventRewardTier {
    int TierNum = 0;                            // the best one is 0; -1 for one that was won
    int ThresholdType = 0;                      // set by the service; the game does not use it
    int StartThreshold = -1, EndThreshold = -1; // inclusive
    std::string IconPrefab, IconPrefab2;
    bool HideQuantity = false;
    std::vector<game::Grant> Rewards;

    /// None if it is malformed; the log says why.
    static std::optional<EventRewardTier> Parse(int tierNum, const json::object& raw);
};

} // namespace client
