#include "state/Purchases.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/ProductStore.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"

namespace game {

namespace {

int ListPriceCents(const LivePlayer& player, int etid) {
    const auto* product = FindComponent<IAPComponent>(player, etid);
    return product ? product->msrp_pennies() : 0;
}

} // namespace

void TrackPurchase(LivePlayer& player, int iapEtid, const std::string& transactionId) {
    IncrementCounter(player, GetIAPCounterName(player, iapEtid));
    player.record.set_lifetime_spend_cents(player.record.lifetime_spend_cents() + ListPriceCents(player, iapEtid));
    if (const auto& analytics = client::ServiceLocator::Analytics)
        analytics->LogRevenue({.ProductId = player.Templates().GetEntityTemplateName(iapEtid),
                               .Dollars = ListPriceCents(player, iapEtid) / 100.,
                               .TransactionId = transactionId});
}

void TrackSubscriptionPurchase(LivePlayer& player, int etid) {
    const auto* subscription = FindComponent<IAPComponent>(player, etid);
    if (!subscription) {
        logger.Error("Couldn't track subsciption purchase for missing entity template by id {}", etid);
        return;
    }
    const std::string product = player.Templates().GetEntityTemplateName(etid);
    const double dollars = subscription->msrp_pennies() / 100.;
    FeatureHooks::LogSubscriptionRevenue(product, dollars);
    using client::StatsProp;
    client::Stats::Count(client::StatsAction::subscription_estimated_spend,
                         {{StatsProp::entity_template_name, product},
                          {StatsProp::msrp, dollars},
                          {StatsProp::duration_days, subscription->subscription_duration_days()}});
    player.record.set_lifetime_spend_subscription_cents(player.record.lifetime_spend_subscription_cents() +
                                                        subscription->msrp_pennies());
}

std::string GetIAPCounterName(const LivePlayer& player, int iapEtid) {
    return COUNTER_PURCHASED_PREFIX + player.Templates().GetEntityTemplateName(iapEtid);
}
int GetIAPPackagePurchasedCount(const LivePlayer& player, int iapEtid) {
    if (!player.Templates().GetEntityTemplateById(iapEtid)) return 0;
    return GetCounterValue(player, GetIAPCounterName(player, iapEtid));
}
int GetIAPPurchaseCount(const Player& player) {
    int sum = 0;
    for (const auto& [name, count] : player.counters())
        if (name.starts_with(COUNTER_PURCHASED_PREFIX)) sum += count;
    return sum;
}

bool IsSubscriptionActive() {
    const auto now = client::ServiceLocator::Time ? client::GameTime::Now() : platform::UtcClock::now();
    return std::ranges::any_of(platform::Devices::Get().products.Subscriptions(),
                               [now](const auto& subscription) { return subscription.endsAt > now; });
}
bool IsSubscriber(const Player& player) { return player.gratis_account() || IsSubscriptionActive(); }

int GetTotalLifetimeSpendCents(const Player& player) {
    return player.lifetime_spend_cents() + player.lifetime_spend_subscription_cents();
}
bool IsPayer(const Player& player) { return GetTotalLifetimeSpendCents(player) > 0; }
float GetTotalLifetimeSpendDollars(const Player& player) { return float(GetTotalLifetimeSpendCents(player)) / 100; }
float GetTotalLifetimeIapSpendDollars(const Player& player) { return float(player.lifetime_spend_cents()) / 100; }
float GetTotalLifetimeSubscriptionSpendDollars(const Player& player) {
    return float(player.lifetime_spend_subscription_cents()) / 100;
}
float GetTotalLifetimeValueDollars(const Player& player) {
    return GetTotalLifetimeSpendDollars(player) + float(player.lifetime_ads_rev_dollars());
}
std::string GetRevCode(const Player& player) {
    const auto roundedUp = [](float dollars) { return int(std::ceil(dollars)); };
    return fmt::format("({}-{})", roundedUp(GetTotalLifetimeIapSpendDollars(player)),
                       roundedUp(GetTotalLifetimeSubscriptionSpendDollars(player)));
}

} // namespace game
