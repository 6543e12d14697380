#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"

namespace client {

struct LeagueStandings {
    EventLeaderboard Board;
    LeagueTier Tier;
};

/// What screens ask of the player's league. Until somebody keeps one, there is none.
struct LeagueHooks {
    static inline std::optional<LeagueStandings> (*FindStandings)() = [] { return std::optional<LeagueStandings>(); };
    /// For more points from each match. Ends when the player has decided; null: none is for sale.
    static inline platform::Task<bool> (*OfferBooster)(std::string source) = nullptr;
    static inline void (*AddPoints)(int points) = [](int) {};
};

} // namespace client
