#pragma once

#include "state/LivePlayer.h"

namespace game {

// Records purchases, and adds up the list prices of what the player has bought so far.

/// Records the purchase of a product, and reports the revenue to analytics.
void TrackPurchase(LivePlayer& player, int iapEtid, const std::string& transactionId = {});
void TrackSubscriptionPurchase(LivePlayer& player, int etid);

/// Returns the name of the counter that counts the purchases of this product.
std::string GetIAPCounterName(const LivePlayer& player, int iapEtid);
int GetIAPPackagePurchasedCount(const LivePlayer& player, int iapEtid);
int GetIAPPurchaseCount(const Player& player);

/// Whether the app store reports an active subscription.
bool IsSubscriptionActive();
/// Whether the player has the benefits of a subscriber. A few accounts have them for free.
bool IsSubscriber(const Player& player);

int GetTotalLifetimeSpendCents(const Player& player);
bool IsPayer(const Player& player);
float GetTotalLifetimeSpendDollars(const Player& player);
float GetTotalLifetimeIapSpendDollars(const Player& player);
float GetTotalLifetimeSubscriptionSpendDollars(const Player& player);
/// Returns the total revenue from this player in dollars: payments and ads.
float GetTotalLifetimeValueDollars(const Player& player);
/// Returns a code for the support team, such as "(13-0)": the dollars paid for purchases, then those paid for
/// subscriptions, both rounded up.
std::string GetRevCode(const Player& player);

} // namespace game
