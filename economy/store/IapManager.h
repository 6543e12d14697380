#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

/// Holds the products and prices of the device's store. Also completes purchases that are still unfinished when the
/// game starts, when it returns to the foreground, or when the store answers late.
class IapManager : public platform::Object {
public:
    /// Loads the products of the device's store, and then completes unfinished purchases. Call it only after the player
    /// is loaded.
    void Init();
    /// Runs every frame. Completes purchases that had to wait because another purchase was running. Then makes the home
    /// screen show the rewards of late purchases.
    void Update();
    /// Shows the rewards of purchases that were completed late; returns false if there are none.
    platform::Task<bool> CelebrateLatePurchases();
    void OnResume();

    /// Whether a purchase of this product is pending: the store has not answered yet, or the payment is not complete.
    /// The product must not be bought again meanwhile. A pending subscription counts for all subscriptions, since the
    /// player needs only one.
    bool IsPurchasePending(const platform::StoreProduct& product) const;
    /// Waits for the store's answer to a purchase that has exceeded its timeout, then completes the purchase.
    platform::Task<void> AwaitLateAnswer(std::string storeId,
                                         platform::Task<platform::DeviceResult<platform::StorePurchase>> answer);

    /// Whether the catalogue is loaded. Nothing can be bought before that.
    bool IsLoaded() const { return isLoaded; }
    /// Returns the store's data for a product; null if the store does not sell it.
    const platform::StoreProduct* Find(int productEtid) const;
    int EtidOf(const std::string& storeId) const;
    /// Returns the price, such as "$4.99". While the price is unknown, returns a text such as "Buy".
    std::string PriceText(int productEtid) const;

private:
    platform::Task<void> Load();
    platform::Task<void> CompleteUnfinishedPurchases();

    std::map<int, platform::StoreProduct> products;
    /// Entity template ids by store id; includes products that are no longer sold, since purchases of them may still
    /// arrive.
    std::map<std::string, int> etids;
    std::set<std::string> pendingPurchases; // store ids of products whose purchase has no answer yet
    std::vector<game::Grant> lateRewards;
    /// `mayHaveUnfinishedPurchases`: whether Update has to ask the store for unfinished purchases, and complete them.
    bool isLoaded = false, isCompletingPurchases = false, mayHaveUnfinishedPurchases = false;
};

} // namespace client
