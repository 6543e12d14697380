#pragma once

#include "services/social/LeagueTier.h"

namespace client {

/// An action that brings points in the league.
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

    /// The season at that time, counted from 1.
    int SeasonAt(platform::Time time) const;
    platform::Time EndOf(int season) const;
    /// Null for an unknown league.
    const LeagueTier* FindTier(std::string_view id) const;
    /// The index in `Tiers`; 0 for an unknown league.
    int IndexOf(std::string_view tier) const;
    /// The points for performing an action once; 0 for an unknown action.
    int PointsFor(std::string_view action) const;

    /// None if any part is invalid; the log says which.
    static std::optional<LeagueConfiguration> Parse(const json::object& raw);
};

} // namespace client
