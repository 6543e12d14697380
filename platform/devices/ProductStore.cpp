#include "platform/devices/ProductStore.h"

#include "platform/devices/DeviceHost.h"

#include <unicode/numberformatter.h>

namespace platform {

namespace {

std::shared_ptr<Preferences> OpenPreferences(const DeviceStore& store, const char* name) {
    return std::make_shared<Preferences>(store.HasFolder() ? store.Folder() / name : std::filesystem::path());
}

/// Splits a text after its first word.
std::pair<std::string, std::string> SplitFirstWord(const std::string& text) {
    const std::size_t end = std::min(text.find(' '), text.size());
    return {text.substr(0, end), text.substr(std::min(end + 1, text.size()))};
}

StorePurchase ReadPurchase(const Preferences& purchases, const std::string& transaction) {
    const auto [product, note] = SplitFirstWord(purchases.GetString(transaction));
    return {product, transaction, "test:" + transaction, note};
}

/// Extends a subscription from its current end. If that is in the past, extends it from now.
void ExtendSubscription(Preferences& subscriptions, const std::string& product, int days, Time now) {
    const auto end = ParseIsoTime(subscriptions.GetString(product));
    subscriptions.SetString(product, ToIsoText(std::max(end.value_or(now), now) + std::chrono::days(days)));
}

Task<DeviceResult<StorePurchase>> CompletePurchase(Task<DeviceResult<bool>> choice, StoreProduct product,
                                                   std::string note, std::shared_ptr<Preferences> unfinished,
                                                   std::shared_ptr<Preferences> pendingPurchases,
                                                   std::shared_ptr<Preferences> subscriptions, Time (*clock)()) {
    const auto isBought = co_await choice;
    const auto transaction = fmt::format("T{}", UtcClock::now().time_since_epoch().count());
    const std::string purchase = product.id + " " + note;
    if (!isBought) {
        if (isBought.error().code == ProductStore::pending) {
            pendingPurchases->SetString(transaction, fmt::format("{} {}", product.periodDays, purchase));
            pendingPurchases->Save();
        }
        co_return std::unexpected(isBought.error());
    }
    if (!*isBought)
        co_return std::unexpected(DeviceError{ProductStore::cancelled, "the player cancelled the purchase"});

    const std::string formerEnd = subscriptions->GetString(product.id);
    unfinished->SetString(transaction, purchase);
    if (product.periodDays > 0) ExtendSubscription(*subscriptions, product.id, product.periodDays, clock());
    // Saves the subscription before the purchase, so that a crash between the two saves cannot lose the subscription.
    if (!subscriptions->Save() || !unfinished->Save()) {
        unfinished->DeleteKey(transaction);
        unfinished->Save();
        if (product.periodDays > 0) subscriptions->SetString(product.id, formerEnd);
        subscriptions->Save();
        co_return std::unexpected(DeviceError{0, "the purchase could not be saved"});
    }
    co_return ReadPurchase(*unfinished, transaction);
}

/// Formats a price for the device's locale, such as "$1.99" or "1,99 $".
std::string DescribePrice(const StoreProduct& product, DeviceBridge& bridge) {
    const std::string locale = bridge.Read("DeviceHost.Facts", DeviceFacts()).locale;
    std::string text;
    UErrorCode error = U_ZERO_ERROR;
    icu::number::NumberFormatter::withLocale(locale.c_str())
        .unit(icu::CurrencyUnit(product.currency, error))
        .formatDouble(product.price, error)
        .toString(error)
        .toUTF8String(text);
    return U_SUCCESS(error) ? text : fmt::format("{} {:.2f}", product.currency, product.price);
}

} // namespace

ProductStore::ProductStore(DeviceBridge& bridge, DeviceStore& store)
    : bridge(bridge), unfinished(OpenPreferences(store, "Purchases.json")),
      pendingPurchases(OpenPreferences(store, "PendingPurchases.json")),
      subscriptions(OpenPreferences(store, "Subscriptions.json")) {}

Task<DeviceResult<std::vector<StoreProduct>>> ProductStore::LoadCatalogue(std::vector<StoreProduct> products) {
    for (auto& product : products) product.priceText = DescribePrice(product, bridge);
    return bridge.Ask("ProductStore.LoadCatalogue", {{"products", products.size()}}, products);
}

Task<DeviceResult<StorePurchase>> ProductStore::Buy(const StoreProduct& product, const std::string& note) {
    const json::object arguments{
        {"product", product.id}, {"priceText", product.priceText}, {"periodDays", product.periodDays}, {"note", note}};
    return CompletePurchase(bridge.Ask("ProductStore.Buy", arguments, true), product, note, unfinished,
                            pendingPurchases, subscriptions, clock);
}

void ProductStore::Finish(const StorePurchase& purchase) {
    bridge.Send("ProductStore.Finish",
                {{"product", purchase.productId}, {"transaction", purchase.transactionId}, {"note", purchase.note}});
    unfinished->DeleteKey(purchase.transactionId);
    unfinished->Save();
}

std::vector<StorePurchase> ProductStore::UnfinishedPurchases() const {
    std::vector<StorePurchase> purchases;
    for (const auto& transaction : unfinished->Keys()) purchases.push_back(ReadPurchase(*unfinished, transaction));
    return purchases;
}

bool ProductStore::IsPending(const std::string& productId) const {
    return std::ranges::any_of(pendingPurchases->Keys(), [&](const std::string& transaction) {
        return SplitFirstWord(SplitFirstWord(pendingPurchases->GetString(transaction)).second).first == productId;
    });
}

void ProductStore::PayPendingPurchases() {
    for (const auto& transaction : pendingPurchases->Keys()) {
        const auto [days, purchase] = SplitFirstWord(pendingPurchases->GetString(transaction));
        if (days != "0") ExtendSubscription(*subscriptions, SplitFirstWord(purchase).first, std::stoi(days), clock());
        unfinished->SetString(transaction, purchase);
    }
    subscriptions->Save();
    unfinished->Save();
    pendingPurchases->DeleteAll();
    pendingPurchases->Save();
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
