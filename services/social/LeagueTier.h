#pragma once

#include <string>

namespace client {

/// One league of the ladder that players climb from season to season.
struct LeagueTier {
    std::string Id;
    /// How many places of a group stay, move up and move down when the season ends.
    int StayCount = 0, PromotionCount = 0, DemotionCount = 0;
};

} // namespace client
