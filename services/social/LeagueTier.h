#pragma once

#include "services/social/events/EventRewardTier.h"

namespace client {

/// One league. At the end of a season, each player stays in the league or moves to a higher or lower one.
struct LeagueTier {
    std::string Id;
    /// How many players of a group stay in the league, are promoted, and are demoted when the season ends.
    int StayCount = 0, PromotionCount = 0, DemotionCount = 0;
    float BonusRewardPercentage = 0;          // increase of rewards as a fraction: .25 means 25 % more
    std::string TintColor = {};               // colour such as "#109082"
    std::vector<EventRewardTier> Prizes = {}; // prizes for final positions, which are counted from 0

    /// Returns the prize for a final position, counted from 0. Returns null if there is no prize.
    const EventRewardTier* PrizeFor(int place) const;
    /// Parses a league. If it is invalid, logs the reason and returns none.
    static std::optional<LeagueTier> Parse(const json::object& raw);
};

/// A league's id, split into its parts: "Rookie2" is the second step of "Rookie". The first step may have no number, as
/// in "Genius".
struct LeagueStep {
    std::string family;
    int step = 0; // 0 for a league without steps, such as "Champion"

    explicit LeagueStep(const std::string& leagueId);
};

} // namespace client
