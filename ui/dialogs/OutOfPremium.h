#pragma once

#include "content/KnownETs.h"
#include "platform/core/Task.h"

namespace client {

// Dialogs for a player who cannot afford something.

/// Offers the cheapest package that covers the missing amount. If there is none, or if `skipOffer` is set, shows an
/// alert instead. Returns true if the player has pressed the alert's button. The caller then has to open the shop.
platform::Task<bool> DisplayOutOfPremium(int additionalPremiumRequired, int currencyEtid, bool skipOffer = false);
/// Like the function above, but calculates the missing amount from the requirements that the player does not meet.
/// Ignores requirements that do not concern this currency.
platform::Task<bool> DisplayOutOfPremium(std::vector<game::Requirement> failedRequirements,
                                         int currencyEtid = game::KnownETs::Coins);

/// Returns the cheapest package that contains at least this amount of a currency; none if the shop has none.
std::optional<int> GetSufficientPremiumPackage(int additionalPremiumRequired, int currencyEtid);

/// Offers a package and completes when the offer is closed. Set by the shop; until then nothing is offered.
inline std::function<platform::Task<void>(int packageEtid)> OfferPremiumPackage;

} // namespace client
