#pragma once

#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/LeagueTier.h"

namespace client {

struct LeagueStandings {
    EventLeaderboard Board;
    LeagueTier Tier;
};

/// Functions through which matches use the leagues. The leagues set them at start-up. Until then, the player has no
/// league.
struct LeagueHooks {
    static inline std::optional<LeagueStandings> (*FindStandings)() = [] { return std::optional<LeagueStandings>(); };
    /// Offers a booster, which gives more league points per match. Returns whether a booster is active afterwards. Null
    /// until the leagues set it.
    static inline platform::Task<bool> (*OfferBooster)(std::string source) = nullptr;
    static inline void (*AddPoints)(int points) = [](int) {};
};

} // namespace client
