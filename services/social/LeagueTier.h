#pragma once

#include "services/social/events/EventRewardTier.h"

namespace client {

/// One league of the ladder that players climb from season to season.
struct LeagueTier {
    std::string Id;
    /// How many places of a group stay, move up and move down when the season ends.
    int StayCount = 0, PromotionCount = 0, DemotionCount = 0;
    float BonusRewardPercentage = 0;          // .25: a quarter more
    std::string TintColor = {};               // "#109082"
    std::vector<EventRewardTier> Prizes = {}; // by places, which count from 0

    /// What the player in that place gets when the season ends, if anything; 0 is the first one.
    const EventRewardTier* PrizeFor(int place) const;
    /// None for one that cannot be read; the log says why.
    static std::optional<LeagueTier> Parse(const json::object& raw);
};

/// "Rookie2" is the second step of the rookies. The first one may go without its number.
struct LeagueStep {
    std::string family;
    int step = 0; // 0 for a league without steps

    explicit LeagueStep(const std::string& leagueId);
};

} // namespace client
