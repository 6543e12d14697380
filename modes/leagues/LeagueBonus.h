#pragma once

#include "services/social/events/LiveOps.h"
#include "state/Requirements.h"

namespace client {

/// A campaign during which certain actions earn more league points.
struct LeagueBonus {
    platform::Time StartsOn, EndsOn;
    std::optional<game::RequirementSet> Requirements; // if set, only players who meet these get the bonus
    std::vector<std::string> Actions;                 // names of the actions with a bonus; "*" stands for all
    float Multiplier = 1;

    /// Parses the bonuses in the service's response at the start of a session.
    static std::vector<LeagueBonus> ParseAll(const json::object& initResponse);
};

/// The factor by which the points for an action are currently multiplied. `EndsOn` is when the bonus ends; nullopt if
/// there is none. If several bonuses apply, `EndsOn` is the end of the last one in the list.
struct CurrentLeagueBonus {
    double Factor = 1; // several bonuses add up: +100 % and +50 % give 2.5
    std::optional<platform::Time> EndsOn;
};
CurrentLeagueBonus FindLeagueBonus(const std::vector<LeagueBonus>& bonuses, std::string_view action);

} // namespace client
