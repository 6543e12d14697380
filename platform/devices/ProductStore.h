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
    std::string note;    ///< with which it was bought
};
BOOST_DESCRIBE_STRUCT(StorePurchase, (), (productId, transactionId, receipt, note))

struct StoreSubscription {
    std::string productId;
    Time endsAt;
};

/// The store that the game was installed from. A purchase counts as unfinished until the game says that the player has
/// got what he paid for.
class ProductStore {
public:
    /// What is pending is paid later, or never: then it stands among the unfinished ones.
    static constexpr int cancelled = 1, pending = 2;

    ProductStore(DeviceDesk& desk, DeviceStore& store);

    /// The store's own clock, as a phone's may be wrong.
    Time (*clock)() = &UtcClock::now;

    /// Completes what we know about our products: here the list price is everybody's.
    Task<DeviceAnswer<std::vector<StoreProduct>>> LoadCatalogue(std::vector<StoreProduct> products);
    /// The note is kept with the purchase on this device, and comes back with it. The store may never answer.
    Task<DeviceAnswer<StorePurchase>> Buy(const StoreProduct& product, const std::string& note = {});
    void Finish(const StorePurchase& purchase);
    std::vector<StorePurchase> UnfinishedPurchases() const;
    bool IsPending(const std::string& productId) const;
    /// All subscriptions, also those that have ended.
    std::vector<StoreSubscription> Subscriptions() const;
    /// As if the player had cancelled them a while ago.
    void EndSubscriptions();
    /// As if he had paid at a counter.
    void PayPending();

private:
    DeviceDesk& desk;
    std::shared_ptr<Preferences> unfinished, paidLater, subscriptions;
};

} // namespace platform
