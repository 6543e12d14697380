#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

/// Describes the current activity, such as a match, for the analytics of earned and spent resources. Set by the layer
/// that knows the screens.
struct CurrentActivity {
    static inline client::StatsProps (*Describe)() = [] { return client::StatsProps(); };
};

/// Reports to analytics what the player earns and spends of the resources that it tracks.
void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& why,
                        bool isExpiring = false);
/// Reports the player's amounts of these resources.
void LogInventory(const LivePlayer& player, Time now);

} // namespace game
