#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/devices/Devices.h"
#include "platform/devices/ProductStore.h"
#include "state/AdRevenue.h"
#include "state/Flags.h"
#include "state/Purchases.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Resources.h"
#include "state/ResourceStats.h"

#include <gtest/gtest.h>

namespace game {

using client::ServiceLocator;
using client::StatsAction;

class RevenueTest : public testing::Test {
protected:
    RevenueTest() {
        ServiceLocator::Analytics = std::make_shared<client::AnalyticsManager>();
        ServiceLocator::Analytics->AddProvider([this](auto action, const auto& actionProperties) {
            countedActions.push_back(action);
            properties.push_back(actionProperties);
        });
        templates->Add(1, "e_bundle", R"({"iap": {"msrpPennies": 1299}})");
        templates->Add(2, "e_club", R"({"iap": {"msrpPennies": 499, "subscriptionDurationDays": 30}})");
    }

    std::vector<StatsAction> countedActions;
    std::vector<client::StatsProps> properties;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
};

TEST_F(RevenueTest, PurchasesAreCountedByProduct) {
    EXPECT_FALSE(IsPayer(player));
    TrackPurchase(player, 1);
    TrackPurchase(player, 1);
    TrackSubscriptionPurchase(player, 2);
    TrackSubscriptionPurchase(player, 3); // an unknown product
    SetCounter(player, "purchase_prompts", 9);
    EXPECT_EQ(GetCounterValue(player, "purchased_e_bundle"), 2);
    EXPECT_EQ(GetIAPPackagePurchasedCount(player, 1), 2);
    EXPECT_EQ(GetIAPPackagePurchasedCount(player, 3), 0);
    EXPECT_EQ(GetIAPPurchaseCount(player), 2);
    EXPECT_EQ(GetTotalLifetimeSpendCents(player), 2598 + 499);
    EXPECT_EQ(GetRevCode(player), "(26-5)");
    EXPECT_EQ(countedActions, std::vector{StatsAction::subscription_estimated_spend});
}

TEST_F(RevenueTest, EarnedAndSpentResourcesAreCounted) {
    using client::StatsProp;
    templates->Add(KnownETs::Coins, "e_coin", R"({"resource": {"storage": 1, "maxValue": 100}})");
    templates->Add(3, "e_tea", R"({"resource": {"storage": 1, "maxValue": 100}})");
    const Time now = platform::UtcClock::now();
    GrantResource(player, 3, 10, now, GrantContextType::Shop); // analytics does not track tea
    GrantResource(player, KnownETs::Coins, 10, now, GrantContextType::W2E);
    GrantExpiringResource(player, KnownETs::Coins, 2, now, 60, GrantContextType::W2E);
    GrantResource(player, KnownETs::Coins, -3, now, GrantContextType::Shop);
    constexpr auto earned = StatsAction::econ_resource_earned, spent = StatsAction::econ_resource_spent;
    ASSERT_EQ(countedActions, (std::vector{earned, earned, spent, spent}));
    EXPECT_EQ(properties[2], (client::StatsProps{{StatsProp::entity_template_name, std::string("expiring_e_coin")},
                                                 {StatsProp::source, std::string("Shop")},
                                                 {StatsProp::quantity, 2},
                                                 {StatsProp::new_value, 0}}));
    LogInventory(player, now);
    EXPECT_EQ(properties.back().at(StatsProp::coins), client::StatsValue(9));
}

TEST_F(RevenueTest, EachHalfDollarFromAdsIsCountedOnce) {
    TrackAdsRevenue(player, .4);
    EXPECT_TRUE(countedActions.empty());
    for (const double invalidRevenue : {1e6, -1., std::nan("")}) TrackAdsRevenue(player, invalidRevenue);
    TrackAdsRevenue(player, 1.2); // reaches the milestones 0.5, 1 and 1.5
    constexpr auto first = StatsAction::ad_rev_50_cents_unique, each = StatsAction::ad_rev_milestone;
    EXPECT_EQ(countedActions, (std::vector{first, each, each, each}));
    TrackAdsRevenue(player, .5);
    EXPECT_EQ(std::ranges::count(countedActions, first), 1);
    EXPECT_DOUBLE_EQ(player.record.lifetime_ads_rev_dollars(), 2.1);
}

TEST_F(RevenueTest, OnlyTheLatestCpmsAreKept) {
    ServiceLocator::RemoteConfiguration = std::make_shared<client::RemoteConfigurationManager>();
    ServiceLocator::RemoteConfiguration->OverrideValue("ad_cpm_samples", "3");
    EXPECT_EQ(GetAverageCPM(player, "itt", 5), 0);
    for (const float cpm : {10, 20, 30, 70}) RecordAdRevenue(player, "itt", cpm, Time(), cpm > 50);
    RecordAdRevenue(player, "banner", 1, Time(), false);
    EXPECT_EQ(GetAverageCPM(player, "itt", 0), 20) << "at least one sample counts: the oldest that is kept";
    EXPECT_EQ(GetAverageCPM(player, "itt", 9), 40);
    EXPECT_EQ(GetAverageCPM(player, "itt_high", 9), 70);
    EXPECT_EQ(GetAverageCPM(player, "itt_default", 9), 20);
    EXPECT_EQ(player.record.ad_revenue_records_size(), 4) << "banners are recorded in one list only";
}

TEST_F(RevenueTest, TheInterstitialScoreStartsFull) {
    LogIttFeedback(player, true);
    EXPECT_EQ(player.record.itt_quality_score(), 100);
    LogIttFeedback(player, false);
    EXPECT_EQ(player.record.itt_quality_score(), 98);
    player.record.set_itt_quality_score(1);
    LogIttFeedback(player, false);
    EXPECT_EQ(player.record.itt_quality_score(), 0);
}

TEST_F(RevenueTest, SubscribersSeeNoAds) {
    platform::Devices::Use({});
    EXPECT_FALSE(AreAdsDisabled(player));
    platform::ProductStore& store = platform::Devices::Get().products;
    for (const char* productId : {"by the month", "by the week"}) {
        store.EndSubscriptions();
        const auto bought = store.Buy({.id = productId, .periodDays = 30});
        platform::MainLoop::Get().RunTimers();
        ASSERT_TRUE(bought.IsReady());
        EXPECT_TRUE(AreAdsDisabled(player)) << productId;
    }
    EXPECT_FALSE(SeesAds(player, platform::UtcClock::now()));
    const auto later =
        std::chrono::nanoseconds(platform::UtcClock::now() + std::chrono::days(60) - platform::UnixEpoch);
    ServiceLocator::Time = std::make_shared<client::TimeManager>();
    EXPECT_TRUE(ServiceLocator::Time->Synchronize(std::to_string(later.count())));
    EXPECT_FALSE(AreAdsDisabled(player)) << "the subscription has expired, though not by the device's clock";
    store.clock = &client::GameTime::Now;
    const auto again = store.Buy({.id = "by the week", .periodDays = 7});
    platform::MainLoop::Get().RunTimers();
    EXPECT_TRUE(AreAdsDisabled(player)) << "a renewed subscription removes the ads again";
    AddAdFreeTime(player, 30, platform::UtcClock::now());
    EXPECT_EQ(StoredAdFreeMinutes(player), 30) << "the time is stored until the subscription ends";
    ServiceLocator::Time.reset();
    EXPECT_FALSE(AreAdsDisabledReason(player));
    SetCounter(player, "admin_ads_disabled", 1);
    EXPECT_EQ(AreAdsDisabledReason(player), "admin_disabled");
    platform::Devices::Use({});
}

TEST_F(RevenueTest, AdFreeTimeIsAddedToTheRemainingTime) {
    using namespace std::chrono_literals;
    const Time now = platform::UtcClock::now();
    for (int hour = 0; hour < 2; ++hour) AddAdFreeTime(player, 60, now);
    EXPECT_FALSE(SeesAds(player, now + 2h - 1s));
    EXPECT_TRUE(SeesAds(player, now + 2h));
    StoreAdFreeTime(player, now + 30min); // a subscription begins, so the ad-free time left is stored for later
    EXPECT_EQ(StoredAdFreeMinutes(player), 90);
    EXPECT_TRUE(SeesAds(player, now + 31min)) << "stored time does not run out";
}

TEST_F(RevenueTest, AdLadderResetsWhenItExpires) {
    using namespace std::chrono_literals;
    templates->Add(5, "e_ladder", R"({"adLadder": {"durationSeconds": "60"}})");
    EXPECT_EQ(GetAdLadderTier(player, 5, Time()), 0);
    AdLadderState& state = (*player.record.mutable_ad_ladders())[5];
    state.set_current_tier(2);
    const Time begin = platform::UnixEpoch;
    *state.mutable_begin_claim_time() = ToTimestamp(begin);
    EXPECT_EQ(GetAdLadderTier(player, 5, begin + 59s), 2);
    EXPECT_EQ(GetAdLadderTier(player, 5, begin + 60s), 0);
}

} // namespace game
