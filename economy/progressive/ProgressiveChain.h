#pragma once

#include "state/Commands.h"

namespace game {

// A chain of offers: some steps are free, some cost money, and each opens the next. It is open for a while, then rests,
// and begins anew.

/// A timer: when the player last began to buy a step.
inline const std::string ProgressivePurchaseBegun = "progressive_iap_buying";

struct ProgressiveWindow {
    bool IsOpen = false;
    Time Next; // when it ends, or the next one begins
};
/// None for content without a length.
std::optional<ProgressiveWindow> GetProgressiveWindow(const ProgressiveIapComponent& chain, Time now);

/// Where the player is in the window that is open now. Nothing while there is none, or the feature is locked.
std::optional<ProgressiveIapState> GetProgressiveState(const LivePlayer& player, Time now);
/// The steps from the next one on; empty when all are taken.
std::vector<const ProgressiveIapItem*> GetNextProgressiveItems(const LivePlayer& player, Time now);

/// Takes the next step: gives what a free one holds; what a paid one sells has been given already. Without a step
/// nothing is given.
PlayerCommand CreateClaimNextProgressiveIapRewardsCommand();
void AddProgressiveCommands(CommandTable& commands);

} // namespace game
