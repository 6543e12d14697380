#pragma once

#include "state/LivePlayer.h"

namespace game {

// The cheap offer for new players. Experiments decide which one it is, and which other product's price is shown struck
// through beside it.

int GetStarterBundleIapEtid(const LivePlayer& player);
/// In percent.
int GetStarterBundleDiscountAmount(const LivePlayer& player);
/// Null when the content does not have that product.
const EntityTemplate* GetStarterBundleOriginalPriceEntityTemplate(const LivePlayer& player);

} // namespace game
