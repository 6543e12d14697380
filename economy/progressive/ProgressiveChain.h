#pragma once

#include "state/Commands.h"

namespace game {

// A chain of offers, in which each step unlocks the next.

/// Name of the timer that stores when the player last began to buy a step.
inline const std::string ProgressivePurchaseTimer = "progressive_iap_buying";

struct ProgressiveWindow {
    bool IsOpen = false;
    Time Next; // end of the open window; during the cooldown, start of the next window
};
/// Returns whether the chain is open at `now`, and when that changes. None if the content sets no duration.
std::optional<ProgressiveWindow> GetProgressiveWindow(const ProgressiveIapComponent& chain, Time now);

/// Returns the player's progress in the open window; none if the chain is closed or the feature is locked. If the
/// window closes during a purchase, it counts as open for up to an hour after the purchase began.
std::optional<ProgressiveIapState> GetProgressiveState(const LivePlayer& player, Time now);
/// Returns the steps that the player has not taken yet. Empty if all are taken, or while the chain is closed.
std::vector<const ProgressiveIapItem*> GetNextProgressiveItems(const LivePlayer& player, Time now);

/// Marks the next step as taken. Grants the rewards of a free step; those of a paid step were granted by the purchase.
/// Does nothing if no step is left.
PlayerCommand CreateClaimNextProgressiveIapRewardsCommand();
void AddProgressiveCommands(CommandTable& commands);

} // namespace game
