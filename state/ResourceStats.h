#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

/// Counts what the player earns and spends of the resources that analytics follows.
void LogResourceChanged(const LivePlayer& player, int etid, int newValue, int change, const GrantContext& why,
                        bool isExpiring = false);
/// Counts what he holds of them.
void LogInventory(const LivePlayer& player, Time now);

} // namespace game
