#pragma once

#include "state/LivePlayer.h"

namespace game {

// What the player has paid, at list prices in US cents.

/// Notes a purchase of this record of the store.
void TrackPurchase(LivePlayer& player, int iapEtid, const std::string& transactionId = {});
/// Notes a subscription, and tells analytics and the service that knows where players come from.
void TrackSubscriptionPurchase(LivePlayer& player, int etid);

/// The player's counter of this record's purchases.
std::string GetIAPCounterName(const LivePlayer& player, int iapEtid);
int GetIAPPackagePurchasedCount(const LivePlayer& player, int iapEtid);
int GetIAPPurchaseCount(const Player& player);

/// Whether the store says that a subscription runs.
bool IsSubscriptionActive();
/// Who gets what subscribers get: a few accounts do for nothing.
bool IsSubscriber(const Player& player);

int GetTotalLifetimeSpendCents(const Player& player);
bool IsPayer(const Player& player);
float GetTotalLifetimeSpendDollars(const Player& player);
float GetTotalLifetimeIapSpendDollars(const Player& player);
float GetTotalLifetimeSubscriptionSpendDollars(const Player& player);
/// With what advertisers have paid for him.
float GetTotalLifetimeValueDollars(const Player& player);
/// "(13-0)": whole dollars for purchases and for subscriptions, by which support sees what the player has paid.
std::string GetRevCode(const Player& player);

} // namespace game
