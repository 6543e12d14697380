#include "analytics/providers/Attribution.h"

#include "app/Environment.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {
constexpr double largePurchase = 5; // in dollars; for purchases of at least this price, an additional event is sent
platform::Telemetry& Service() { return platform::Devices::Get().telemetry; }
} // namespace

void Attribution::Start() {
    Service().StartAttribution(Environment::Current->AdjustToken(), Environment::AdjustSandboxMode());
    Service().AttributionEvent("load_start");
}

void Attribution::LogMilestone(const std::string& name) { Service().AttributionEvent(name); }

void Attribution::LogRevenue(const Purchase& purchase) {
    Service().AttributionRevenue(purchase.IsSubscription ? "subscription_revenue" : "purchase", purchase.Dollars, "USD",
                                 purchase.TransactionId);
    if (!purchase.IsSubscription && purchase.Dollars >= largePurchase) Service().AttributionEvent("purchase_5_plus");
}

void Attribution::LogAdImpression(const PaidAdView& view) {
    Service().AttributionAdRevenue(view.Revenue, view.AdNetworkName, view.AdUnitId, view.AdNetworkPlacement);
}

} // namespace client
