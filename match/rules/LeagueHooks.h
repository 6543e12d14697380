#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"

namespace client {

struct LeagueStandings {
    EventLeaderboard Board;
    LeagueTier Tier;
};

/// Functions that the leagues set.
struct LeagueHooks {
    static inline std::optional<LeagueStandings> (*FindStandings)() = [] { return std::optional<LeagueStandings>(); };
    /// Null while there are no leagues.
    static inline platform::Task<bool> (*OfferBooster)(std::string source) = nullptr;
    static inline void (*AddPoints)(int points) = [](int) {};
};

} // namespace client
