#pragma once

#include "services/social/LeagueTier.h"

namespace client {

/// Something that players do for points in their league.
struct LeagueScoringAction {
    std::string ScoringName; // "WinEasyMatch"
    int ScoringAmount = 0;
    std::string IconName; // may be empty
    bool HideInActionList = false;
};

/// How the leagues are played: how long a season takes, which leagues there are, and what brings points.
struct LeagueConfiguration {
    std::int64_t RecurSeconds = 0, RecurBaseTime = 0; // season 1 begins at that Unix time
    std::vector<LeagueTier> Tiers;                    // the lowest one first
    std::vector<LeagueScoringAction> ScoringActions;

    /// Counted from 1.
    int SeasonAt(platform::Time time) const;
    platform::Time EndOf(int season) const;
    /// Null for a league that does not exist, or no longer.
    const LeagueTier* FindTier(std::string_view id) const;
    /// 0 for one that does not exist.
    int IndexOf(std::string_view tier) const;
    /// What doing that once is worth; 0 for what brings nothing.
    int PointsFor(std::string_view action) const;

    /// None when anything in it cannot be used; the log says what.
    static std::optional<LeagueConfiguration> Parse(const json::object& raw);
};

} // namespace client
