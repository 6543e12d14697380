#pragma once

#include "state/LivePlayer.h"

namespace game {

// The starter bundle is a product that new players can buy at a low price. Experiments and the player's unlocked
// features decide which product it is.

int GetStarterBundleIapEtid(const LivePlayer& player);
/// Returns the discount of the starter bundle in percent.
int GetStarterBundleDiscountAmount(const LivePlayer& player);

} // namespace game
