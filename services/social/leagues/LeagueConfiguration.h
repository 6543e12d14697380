#pragma once

#include "services/social/LeagueTier.h"

namespace client {

/// An action that earns points in the league.
struct LeagueScoringAction {
    std::string ScoringName; // name of the action, such as "WinEasyMatch"
    int ScoringAmount = 0;
    std::string IconName; // if empty, the game chooses an icon
    bool HideInActionList = false;
};

/// The rules of the leagues: the length of a season, the list of leagues, and the actions that earn points.
struct LeagueConfiguration {
    /// Length of a season, and the Unix time at which season 1 began, both in seconds.
    std::int64_t RecurSeconds = 0, RecurBaseTime = 0;
    std::vector<LeagueTier> Tiers; // all leagues, beginning with the lowest
    std::vector<LeagueScoringAction> ScoringActions;

    /// Returns the number of the season at this time, counted from 1.
    int SeasonAt(platform::Time time) const;
    platform::Time EndOf(int season) const;
    /// Returns the league with this id; null if it is unknown.
    const LeagueTier* FindTier(std::string_view id) const;
    /// Returns the index of the league in `Tiers`; 0 if it is unknown.
    int IndexOf(std::string_view tier) const;
    /// Returns the points that a player earns by doing this action once; 0 for an unknown action.
    int PointsFor(std::string_view action) const;

    /// Parses the rules. If any part is invalid, logs the reason and returns none.
    static std::optional<LeagueConfiguration> Parse(const json::object& raw);
};

} // namespace client
