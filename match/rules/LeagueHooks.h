#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"

namespace client {

struct LeagueStandings {
    EventLeaderboard Board;
    LeagueTier Tier;
};

/// Hooks into the player's league. By default there is no league.
struct LeagueHooks {
    static inline std::optional<LeagueStandings> (*FindStandings)() = [] { return std::optional<LeagueStandings>(); };
    /// Offers a booster for more points per match. Ends with the player's decision; null if none is for sale.
    static inline platform::Task<bool> (*OfferBooster)(std::string source) = nullptr;
    static inline void (*AddPoints)(int points) = [](int) {};
};

} // namespace client
