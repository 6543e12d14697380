#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

// Buying with real money. Whatever happens on the way, it ends in one of two ways: nothing was bought, or the player
// has everything once. What is cut off arrives at the next start.

struct PurchaseResult {
    bool IsBought = false;
    std::vector<game::Grant> Given; // for the celebration
    bool IsExplained = false;       // the player has read why nothing was bought
    explicit operator bool() const { return IsBought; }
};

/// Says what is wrong when the store does not answer. The source is what led here, for analytics.
platform::Task<PurchaseResult> PurchaseProduct(int productEtid, std::string source);
platform::Task<PurchaseResult> PurchaseSubscription(int productEtid, std::string source);
/// One at a time in the whole game: an offer that is being bought neither changes nor closes.
bool IsPurchaseRunning();
bool IsStoreLoaded();
/// For who taps something that only the open store can show; it is asked again meanwhile.
platform::Task<void> SayThatTheStoreIsClosed();
/// While the store asks the player: nothing may cover that.
inline bool IsStoreAsking = false;

/// Gives what the store has sold, and tells the store so when the disk has it.
platform::Task<PurchaseResult> ApplyPurchase(platform::StorePurchase purchase);

} // namespace client
