#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

// Purchases with real money. An interrupted purchase is completed at the next start.

struct PurchaseResult {
    bool IsBought = false;
    std::vector<game::Grant> Grants; // granted rewards, to be shown to the player
    bool IsExplained = false;        // whether the player was already told why the purchase failed
    explicit operator bool() const { return IsBought; }
};

/// Buys a product, and tells the player if the store fails. `source` is for analytics.
platform::Task<PurchaseResult> PurchaseProduct(int productEtid, std::string source);
platform::Task<PurchaseResult> PurchaseSubscription(int productEtid, std::string source);
/// Whether a purchase is running. Offers must not change or close in the meantime.
bool IsPurchaseRunning();
/// Calls `callback` when a pending purchase completes while the offer is open. The offer must then close or update, so
/// that the player does not buy the product again by mistake.
void OnLatePurchase(platform::Object& offer, std::function<void(int productEtid)> callback);
bool IsStoreLoaded();
/// Tells the player that the store is not available, and starts another attempt to load its catalogue.
platform::Task<void> ShowStoreUnavailable();
/// Whether the store's own payment dialog is open. The game must not show anything over it.
inline bool IsStoreDialogOpen = false;

/// Grants a purchase to the player, and finishes it in the store. Returns an empty result if nothing was granted, for
/// example because the purchase belongs to another player.
platform::Task<PurchaseResult> ApplyPurchase(platform::StorePurchase purchase);

} // namespace client
