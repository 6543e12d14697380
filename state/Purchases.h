#pragma once

#include "state/LivePlayer.h"

namespace game {

// What the player has paid, at list prices in US cents.

/// Records the purchase of a product.
void TrackPurchase(LivePlayer& player, int iapEtid, const std::string& transactionId = {});
/// Records a subscription, and reports it to analytics and to install attribution.
void TrackSubscriptionPurchase(LivePlayer& player, int etid);

/// Returns the name of the counter of this record's purchases.
std::string GetIAPCounterName(const LivePlayer& player, int iapEtid);
int GetIAPPackagePurchasedCount(const LivePlayer& player, int iapEtid);
int GetIAPPurchaseCount(const Player& player);

/// Whether the store says that a subscription runs.
bool IsSubscriptionActive();
/// Whether the player has the benefits of a subscriber, which a few accounts have for free.
bool IsSubscriber(const Player& player);

int GetTotalLifetimeSpendCents(const Player& player);
bool IsPayer(const Player& player);
float GetTotalLifetimeSpendDollars(const Player& player);
float GetTotalLifetimeIapSpendDollars(const Player& player);
float GetTotalLifetimeSubscriptionSpendDollars(const Player& player);
/// Returns what the player has paid, plus the revenue from ads.
float GetTotalLifetimeValueDollars(const Player& player);
/// Returns "(13-0)" for support: the dollars paid for purchases and for subscriptions, rounded up.
std::string GetRevCode(const Player& player);

} // namespace game
