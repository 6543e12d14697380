#pragma once

#include "content/KnownETs.h"
#include "platform/core/Task.h"

namespace client {

// What the player sees when something costs more than he has.

/// Offers the cheapest package that covers the shortage; without one, or when no offer is wanted, says that he has run
/// out. True when the player pressed that message's button, which leads to the shop.
platform::Task<bool> DisplayOutOfPremium(int additionalPremiumRequired, int currencyEtid, bool skipOffer = false);
/// For what the failed requirements ask of that currency.
platform::Task<bool> DisplayOutOfPremium(std::vector<game::Requirement> failedRequirements,
                                         int currencyEtid = game::KnownETs::Coins);

/// The cheapest package with that much of a currency; none when the shop has none.
std::optional<int> GetSufficientPremiumPackage(int additionalPremiumRequired, int currencyEtid);

/// Shows a package to buy and ends once that is closed. Set by the shop; until then nothing is offered.
inline std::function<platform::Task<void>(int packageEtid)> OfferPremiumPackage;

} // namespace client
