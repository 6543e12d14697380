#pragma once

#include "app/util/Json.h"

namespace client {

/// A prize for certain positions in a leaderboard, or for a number of points.
struct EventRewardTier {
    int TierNum = 0;                            // index in the list of prizes; -1 in the response to a claim
    int ThresholdType = 0;                      // required in the service's data, but has no effect in the game
    int StartThreshold = -1, EndThreshold = -1; // first and last place for this prize, or the required points
    std::string IconPrefab, IconPrefab2;
    bool HideQuantity = false;
    std::vector<game::Grant> Rewards;

    /// Parses a prize. If it is invalid, logs the reason and returns none.
    static std::optional<EventRewardTier> Parse(int tierNum, const json::object& raw);
};

} // namespace client
