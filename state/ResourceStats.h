#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

/// What the player is in the middle of, such as a match: analytics see it beside what he earns and spends there.
/// Whoever knows the screens sets it.
struct PlayedNow {
    static inline client::StatsProps (*Describe)() = [] { return client::StatsProps(); };
};

/// Counts what the player earns and spends of the resources that analytics follows.
void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& why,
                        bool isExpiring = false);
/// Counts what he holds of them.
void LogInventory(const LivePlayer& player, Time now);

} // namespace game
