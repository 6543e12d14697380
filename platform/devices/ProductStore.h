#pragma once

#include "platform/core/Time.h"
#include "platform/devices/DeviceStore.h"

#include <boost/describe.hpp>

namespace platform {

/// A product for real money.
struct StoreProduct {
    std::string id;
    double price = 0; ///< in units of the currency, such as 1.99
    std::string currency = "USD", priceText;
    int periodDays = 0; ///< length of a subscription's period; 0 for other products
};
BOOST_DESCRIBE_STRUCT(StoreProduct, (), (id, price, currency, priceText, periodDays))

struct StorePurchase {
    std::string productId, transactionId;
    std::string receipt; ///< the store's proof of purchase
    std::string note;    ///< the text that the game has passed to Buy
};
BOOST_DESCRIBE_STRUCT(StorePurchase, (), (productId, transactionId, receipt, note))

struct StoreSubscription {
    std::string productId;
    Time endsAt;
};

/// The app store. A purchase stays unfinished until Finish confirms that the player has received it.
class ProductStore {
public:
    /// Error codes of Buy. Once a `pending` purchase is paid, UnfinishedPurchases returns it.
    static constexpr int cancelled = 1, pending = 2;

    ProductStore(DeviceBridge& bridge, DeviceStore& store);

    /// The clock that decides when subscriptions end. The game replaces the phone's clock with its own, since the
    /// phone's may be wrong.
    Time (*clock)() = &UtcClock::now;

    /// Adds the store's prices to our products. This simulated store always uses the list price.
    Task<DeviceResult<std::vector<StoreProduct>>> LoadCatalogue(std::vector<StoreProduct> products);
    /// Buys a product. The note is kept on this device and returned with the purchase. The task may never complete,
    /// since the store may not answer.
    Task<DeviceResult<StorePurchase>> Buy(const StoreProduct& product, const std::string& note = {});
    void Finish(const StorePurchase& purchase);
    std::vector<StorePurchase> UnfinishedPurchases() const;
    bool IsPending(const std::string& productId) const;
    /// All subscriptions, also those that have ended.
    std::vector<StoreSubscription> Subscriptions() const;
    /// Simulates the end of all subscriptions.
    void EndSubscriptions();
    /// Simulates the payment of all pending purchases.
    void PayPendingPurchases();

private:
    DeviceBridge& bridge;
    std::shared_ptr<Preferences> unfinished, pendingPurchases, subscriptions;
};

} // namespace platform
