#pragma once

#include "services/social/events/LiveOps.h"
#include "state/Requirements.h"

namespace client {

/// A campaign during which actions bring more league points.
struct LeagueBonus {
    platform::Time StartsOn, EndsOn;
    std::optional<game::RequirementSet> Requirements; // players who get it
    std::vector<std::string> Actions;                 // "*" for all
    float Multiplier = 1;

    /// Parses the bonuses in the service's answer at session start.
    static std::vector<LeagueBonus> ParseAll(const json::object& initResponse);
};

/// The current factor on an action's points, and when it ends.
struct CurrentLeagueBonus {
    double Factor = 1; // bonuses add up: x2 and x1.5 make x2.5
    std::optional<platform::Time> EndsOn;
};
CurrentLeagueBonus FindLeagueBonus(const std::vector<LeagueBonus>& bonuses, std::string_view action);

} // namespace client
