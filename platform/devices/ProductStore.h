#pragma once

#include "platform/core/Time.h"
#include "platform/devices/DeviceStore.h"

#include <boost/describe.hpp>

namespace platform {

/// Something that costs real money.
struct StoreProduct {
    std::string id;
    double price = 0; ///< in whole units of the currency
    std::string currency = "USD", priceText;
    int periodDays = 0; ///< of a subscription
};
BOOST_DESCRIBE_STRUCT(StoreProduct, (), (id, price, currency, priceText, periodDays))

struct StorePurchase {
    std::string productId, transactionId;
    std::string receipt; ///< proves the purchase to our services
};
BOOST_DESCRIBE_STRUCT(StorePurchase, (), (productId, transactionId, receipt))

struct StoreSubscription {
    std::string productId;
    Time endsAt;
};

/// The store that the game was installed from. A purchase counts as unfinished until the game says that the player has
/// got what he paid for.
class ProductStore {
public:
    static constexpr int cancelled = 1;

    ProductStore(DeviceDesk& desk, DeviceStore& store);

    /// The store's own clock, as a phone's may be wrong.
    Time (*clock)() = &UtcClock::now;

    /// Completes what we know about our products: here the list price is everybody's.
    Task<DeviceAnswer<std::vector<StoreProduct>>> LoadCatalogue(std::vector<StoreProduct> products);
    Task<DeviceAnswer<StorePurchase>> Buy(const StoreProduct& product);
    void Finish(const StorePurchase& purchase);
    std::vector<StorePurchase> UnfinishedPurchases() const;
    /// All subscriptions, also those that have ended.
    std::vector<StoreSubscription> Subscriptions() const;
    /// As if the player had cancelled them a while ago.
    void EndSubscriptions();

private:
    DeviceDesk& desk;
    std::shared_ptr<Preferences> unfinished, subscriptions;
};

} // namespace platform
