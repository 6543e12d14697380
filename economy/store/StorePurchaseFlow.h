#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

// Purchases with real money. Each either fails completely or grants everything exactly once. An interrupted purchase is
// completed at the next start.

struct PurchaseResult {
    bool IsBought = false;
    std::vector<game::Grant> Grants; // for the celebration
    bool IsExplained = false;        // the player has read why nothing was bought
    explicit operator bool() const { return IsBought; }
};

/// Buys a product, and tells the player if the store fails. `source` is for analytics.
platform::Task<PurchaseResult> PurchaseProduct(int productEtid, std::string source);
platform::Task<PurchaseResult> PurchaseSubscription(int productEtid, std::string source);
/// Whether a purchase is running. There is only one at a time, and offers must not change or close meanwhile.
bool IsPurchaseRunning();
bool IsStoreLoaded();
/// Tells the player that the store is not available, and tries again to load its catalogue.
platform::Task<void> ShowStoreUnavailable();
/// Whether the store's own dialog is open, which nothing may cover.
inline bool IsStoreDialogOpen = false;

/// Grants a purchase, and finishes it in the store once it is saved.
platform::Task<PurchaseResult> ApplyPurchase(platform::StorePurchase purchase);

} // namespace client
