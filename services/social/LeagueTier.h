#pragma once

#include "services/social/events/EventRewardTier.h"

namespace client {

/// One league of the ladder that players climb from season to season.
struct LeagueTier {
    std::string Id;
    /// How many players of a group stay, are promoted and are demoted when the season ends.
    int StayCount = 0, PromotionCount = 0, DemotionCount = 0;
    float BonusRewardPercentage = 0;          // .25: a quarter more
    std::string TintColor = {};               // "#109082"
    std::vector<EventRewardTier> Prizes = {}; // by final position, from 0

    /// The prize for a final position, from 0; null for none.
    const EventRewardTier* PrizeFor(int place) const;
    /// None if it is malformed; the log says why.
    static std::optional<LeagueTier> Parse(const json::object& raw);
};

/// Splits a league's id: "Rookie2" is the second step of "Rookie". The first step may lack its number, as in "Genius".
struct LeagueStep {
    std::string family;
    int step = 0; // 0 for a league without steps

    explicit LeagueStep(const std::string& leagueId);
};

} // namespace client
