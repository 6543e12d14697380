#pragma once

#include "state/Commands.h"

namespace game {

// A chain of offers: some steps are free, some cost money, and each unlocks the next. It is open for a while, then has
// a cooldown, and starts again.

/// Name of the timer that holds when the player last started to buy a step.
inline const std::string ProgressivePurchaseTimer = "progressive_iap_buying";

struct ProgressiveWindow {
    bool IsOpen = false;
    Time Next; // when the window ends, or the next one begins
};
/// Returns the window or cooldown at `now`; none if the content sets no duration.
std::optional<ProgressiveWindow> GetProgressiveWindow(const ProgressiveIapComponent& chain, Time now);

/// Returns the player's state in the current window. None if there is no window, or the feature is locked.
std::optional<ProgressiveIapState> GetProgressiveState(const LivePlayer& player, Time now);
/// Returns the remaining steps; empty if all are taken, or while the chain is closed.
std::vector<const ProgressiveIapItem*> GetNextProgressiveItems(const LivePlayer& player, Time now);

/// Takes the next step. Grants the rewards of a free step; the purchase has already granted those of a paid one. Does
/// nothing if no step is left.
PlayerCommand CreateClaimNextProgressiveIapRewardsCommand();
void AddProgressiveCommands(CommandTable& commands);

} // namespace game
