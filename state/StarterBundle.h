#pragma once

#include "state/LivePlayer.h"

namespace game {

// The cheap offer for new players. Experiments decide which one it is.

int GetStarterBundleIapEtid(const LivePlayer& player);
/// Returns the discount in percent.
int GetStarterBundleDiscountAmount(const LivePlayer& player);

} // namespace game
