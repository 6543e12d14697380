#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

/// Describes what the player is doing, such as playing a match, for analytics of earned and spent resources. Set by a
/// higher layer, which knows the screens.
struct CurrentActivity {
    static inline client::StatsProps (*Describe)() = [] { return client::StatsProps(); };
};

/// Reports to analytics that the player has earned or spent a resource. Ignores resources that analytics does not
/// track.
void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& context,
                        bool isExpiring = false);
/// Reports to analytics how much the player has of each tracked resource.
void LogInventory(const LivePlayer& player, Time now);

} // namespace game
