#pragma once

#include "state/LivePlayer.h"

namespace game {

// Returns the product that is offered to new players at a low price. Experiments decide which product it is.

int GetStarterBundleIapEtid(const LivePlayer& player);
/// Returns the discount of this offer in percent.
int GetStarterBundleDiscountAmount(const LivePlayer& player);

} // namespace game
