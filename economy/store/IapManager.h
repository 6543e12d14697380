#pragma once

#include "platform/core/Task.h"
#include "platform/devices/ProductStore.h"

namespace client {

/// The products and prices of the device's store. Also completes unfinished purchases, at each start and each return to
/// the app.
class IapManager : public platform::Object {
public:
    /// Requires a loaded player.
    void Init();
    /// Runs every frame: completes unfinished purchases, and has the home screen show late ones.
    void Update();
    /// Shows the rewards of late purchases; returns false if there are none.
    platform::Task<bool> CelebrateLatePurchases();
    void OnResume();

    /// Whether a purchase of the product is pending, so that it must not be bought again.
    bool IsPurchasePending(const std::string& storeId) const;
    /// Waits for the store's late answer to a purchase, then completes it.
    platform::Task<void> AwaitLateAnswer(std::string storeId,
                                         platform::Task<platform::DeviceAnswer<platform::StorePurchase>> answer);

    /// Whether the catalogue is loaded. Nothing can be bought before that.
    bool IsLoaded() const { return isLoaded; }
    /// Returns null if the store does not sell the product.
    const platform::StoreProduct* Find(int productEtid) const;
    int EtidOf(const std::string& storeId) const;
    /// Returns the price, such as "$4.99"; a general text until it is known.
    std::string PriceText(int productEtid) const;

private:
    platform::Task<void> Load();
    platform::Task<void> CompleteUnfinishedPurchases();

    std::map<int, platform::StoreProduct> products;
    std::map<std::string, int> etids;       // includes products no longer sold, which may still be paid for
    std::set<std::string> pendingPurchases; // store ids of purchases without an answer
    std::vector<game::Grant> lateRewards;
    bool isLoaded = false, isCompletingPurchases = false,
         mayHaveUnfinishedPurchases = false; // `mayHaveUnfinishedPurchases`: the store may have unfinished purchases
};

} // namespace client
