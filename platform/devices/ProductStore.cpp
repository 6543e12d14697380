#include "platform/devices/ProductStore.h"

namespace platform {

namespace {

std::shared_ptr<Preferences> Open(const DeviceStore& store, const char* name) {
    return std::make_shared<Preferences>(store.HasFolder() ? store.Folder() / name : std::filesystem::path());
}

Task<DeviceAnswer<StorePurchase>> Complete(Task<DeviceAnswer<bool>> choice, StoreProduct product,
                                           std::shared_ptr<Preferences> unfinished,
                                           std::shared_ptr<Preferences> subscriptions, Time (*clock)()) {
    const auto isBought = co_await choice;
    if (!isBought) co_return std::unexpected(isBought.error());
    if (!*isBought) co_return std::unexpected(DeviceError{ProductStore::cancelled, "the player changed his mind"});

    const auto transaction = fmt::format("T{}", UtcClock::now().time_since_epoch().count());
    const std::string formerEnd = subscriptions->GetString(product.id);
    unfinished->SetString(transaction, product.id);
    if (product.periodDays > 0) { // one that still runs goes on from its end
        const Time now = clock();
        const auto end = ParseIsoTime(subscriptions->GetString(product.id));
        subscriptions->SetString(product.id,
                                 ToIsoText(std::max(end.value_or(now), now) + std::chrono::days(product.periodDays)));
    }
    // In this order: whoever is killed in between has not paid for a subscription that he has not got.
    if (!subscriptions->Save() || !unfinished->Save()) {
        unfinished->DeleteKey(transaction);
        unfinished->Save();
        if (product.periodDays > 0) subscriptions->SetString(product.id, formerEnd);
        subscriptions->Save();
        co_return std::unexpected(DeviceError{0, "the purchase could not be kept"});
    }
    co_return StorePurchase{product.id, transaction, "test:" + transaction};
}

} // namespace

ProductStore::ProductStore(DeviceDesk& desk, DeviceStore& store)
    : desk(desk), unfinished(Open(store, "Purchases.json")), subscriptions(Open(store, "Subscriptions.json")) {}

Task<DeviceAnswer<std::vector<StoreProduct>>> ProductStore::LoadCatalogue(std::vector<StoreProduct> products) {
    for (auto& product : products)
        product.priceText =
            fmt::format("{}{:.2f}", product.currency == "USD" ? "$" : product.currency + " ", product.price);
    return desk.Ask("ProductStore.LoadCatalogue", {{"products", products.size()}}, products);
}

Task<DeviceAnswer<StorePurchase>> ProductStore::Buy(const StoreProduct& product) {
    const json::object what{
        {"product", product.id}, {"priceText", product.priceText}, {"periodDays", product.periodDays}};
    return Complete(desk.Ask("ProductStore.Buy", what, true), product, unfinished, subscriptions, clock);
}

void ProductStore::Finish(const StorePurchase& purchase) {
    desk.Tell("ProductStore.Finish", {{"product", purchase.productId}});
    unfinished->DeleteKey(purchase.transactionId);
    unfinished->Save();
}

std::vector<StorePurchase> ProductStore::UnfinishedPurchases() const {
    std::vector<StorePurchase> purchases;
    for (const auto& transaction : unfinished->Keys())
        purchases.push_back({unfinished->GetString(transaction), transaction, "test:" + transaction});
    return purchases;
}

void ProductStore::EndSubscriptions() {
    for (const auto& product : subscriptions->Keys()) subscriptions->SetString(product, ToIsoText(clock()));
    subscriptions->Save();
}

std::vector<StoreSubscription> ProductStore::Subscriptions() const {
    std::vector<StoreSubscription> all;
    for (const auto& product : subscriptions->Keys())
        if (const auto end = ParseIsoTime(subscriptions->GetString(product))) all.push_back({product, *end});
    return all;
}

} // namespace platform
