#pragma once

#include "services/social/events/LiveOps.h"
#include "state/Requirements.h"

namespace client {

/// On some days things that players do bring more points in their league.
struct LeagueBonus {
    platform::Time StartsOn, EndsOn;
    std::optional<game::RequirementSet> Requirements; // who gets it
    std::vector<std::string> Actions;                 // "*" is every one
    float Multiplier = 1;

    /// From what the service told when the session began.
    static std::vector<LeagueBonus> ParseAll(const json::object& initAnswer);
};

/// What an action is worth now, as a factor, and until when.
struct LeagueBonusNow {
    double Factor = 1; // of all that run, each adds what it has above 1
    std::optional<platform::Time> EndsOn;
};
LeagueBonusNow FindLeagueBonus(const std::vector<LeagueBonus>& all, std::string_view action);

} // namespace client
