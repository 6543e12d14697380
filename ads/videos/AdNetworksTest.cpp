#include "ads/network/AdRecords.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "game/GameTest.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace json = platform::json;
using platform::AdFormat;
using platform::Devices;
using platform::Seconds;
using namespace std::chrono_literals;

class AdNetworksTest : public GameTest {
protected:
    static platform::DeviceBridge& Bridge() { return Devices::Get().bridge; }
    static int CountCalls(const char* operation) { return int(Bridge().CallsOf(operation).size()); }
    static void SetVariants(const std::map<std::string, int>& variants) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(variants)));
    }
    static game::Player& Record() { return GameState::Player->record; }
};

TEST_F(AdNetworksTest, ASlowAdNetworkDoesNotDelayTheStart) {
    Bridge().Script("AdNetwork.Start", {.answer = true, .delay = std::chrono::seconds(45)});
    Start();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    const game::TestHook remoteConfiguration(GameState::RawAdPlatformConfiguration, "{");
    EXPECT_TRUE(ServiceLocator::Ads->Init().Result()) << "a broken configuration must not stop the game";
    const int previousCalls = CountCalls("AdNetwork.Start");
    GameState::RawAdPlatformConfiguration = R"({"iOS": {"MediationKey": "key"}, "Android": {"MediationKey": "key"}})";
    const game::TestHook frequencyConfiguration(GameState::RawAdConfiguration,
                                                R"({"AdFrequency": {"ProgressionThresholds": [0, 0, 0]}})");
    EXPECT_TRUE(ServiceLocator::Ads->Init().Result());
    EXPECT_EQ(CountCalls("AdNetwork.Start"), previousCalls) << "a valid configuration can turn ads off";
    EXPECT_TRUE(game::FeatureHooks::IsHighlyActive()) << "the settings define who is a highly active player";
}

TEST_F(AdNetworksTest, AdsAreRequestedOnlyWithConsent) {
    Bridge().Script(json::parse(R"({"ConsentGate.IsRequired": {"answer": true},
                                  "ConsentGate.ShowForm": {"answer": false}})")
                        .as_object());
    Start();
    ASSERT_TRUE(ServiceLocator::Ads);
    driver.Wait(Seconds(60));
    EXPECT_EQ(CountCalls("AdNetwork.Start") + CountCalls("AdNetwork.Load") + CountCalls("AdNetwork.CreateView"), 0);
    EXPECT_FALSE(game::FeatureHooks::IsRewardedVideoAvailable());

    Bridge().Script("ConsentGate.ShowOptions", {.answer = true});
    const HomeEntry* privacyRow = HomeEntries::Get().FindVisible(SettingsRow::Privacy);
    ASSERT_TRUE(privacyRow);
    privacyRow->button->open();
    RunUntilIdle();
    EXPECT_TRUE(game::FeatureHooks::IsRewardedVideoAvailable()) << "consent that is given later takes effect at once";
    Bridge().Script("ConsentGate.ShowOptions", {.answer = false});
    privacyRow->button->open();
    RunUntilIdle();
    const int previousLoads = CountCalls("AdNetwork.Load");
    WrapErrors(ServiceLocator::Ads->DisplayVideoInterstitial({"test"})); // shows the ad that is already loaded
    RunUntilIdle();
    EXPECT_EQ(CountCalls("AdNetwork.Load"), previousLoads) << "withdrawn consent takes effect at once";
}

TEST_F(AdNetworksTest, ALateRewardIsGrantedIfItIsStillValid) {
    Start();
    const int previousCoins = CoinsHeld();
    Bridge().Script("AdNetwork.Show", {.answer = {{"rewardLate", 3.}, {"rewards", 2}}});
    const auto watchVideo = [](game::PlayerCommand reward) {
        return WatchRewardedVideo({.Reason = "test", .Placement = "test", .Reward = {std::move(reward)}});
    };
    const auto watched = watchVideo(game::CreateRewardGrantsCommand(
        {Reward(game::ResourceGrant, game::KnownETs::Coins, 7)}, game::GrantContextType::Admin));
    driver.Wait(Seconds(2));
    EXPECT_FALSE(watched.Result());
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), previousCoins + 7);
    // This command is rejected, since no ad ladder is running.
    const auto refused = watchVideo(game::Command(game::ClaimAdLadderRewardCommand()));
    RunUntilIdle();
    EXPECT_FALSE(refused.Result());
    EXPECT_TRUE(Enqueue(game::CreateDummyCommand()).Result().successful())
        << "a rejected reward must not stop the game";
}

TEST_F(AdNetworksTest, LoadingAnAdOnDemandReportsErrorsAndTimeouts) {
    const platform::DeviceBridge::ScriptedAnswer none{.error = {{5, "none"}}};
    Bridge().Script("AdNetwork.Load", none);
    Start();
    driver.Wait(Seconds(10)); // waits until the game has stopped trying to load ads
    const struct {
        platform::DeviceBridge::ScriptedAnswer answer;
        const char* problem;
    } cases[] = {{{.error = {{5, "none"}}, .times = 1}, "ad_failed_to_start"},
                 {{.delay = std::chrono::seconds(3), .times = 1}, ""},
                 {{.delay = std::chrono::seconds(11), .times = 1}, "timed_out_loading_interstitial"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.problem);
        Bridge().Script("AdNetwork.Load", c.answer);
        Bridge().Script("AdNetwork.Load", none);
        const auto displayResult = ServiceLocator::Ads->DisplayVideoInterstitial({"test"});
        driver.Wait(Seconds(10.5));
        ASSERT_TRUE(displayResult.IsReady());
        EXPECT_EQ(displayResult.Result().ErrorMessage, c.problem);
        EXPECT_EQ(displayResult.Result().ShownSuccessfully, !*c.problem);
    }
    EXPECT_FALSE(game::FeatureHooks::IsRewardedVideoAvailable());
    Bridge().Script("AdNetwork.Load", {.delay = std::chrono::seconds(3)});
    // No video is loaded, so the request first loads one, which takes 3 s.
    const auto watched = WatchRewardedVideo({.Reason = "test", .Placement = "test"});
    driver.Wait(Seconds(5));
    ASSERT_TRUE(watched.IsReady());
    EXPECT_TRUE(watched.Result());
}

TEST_F(AdNetworksTest, VideosAreLoadedAgainAfterANetworkFailure) {
    Bridge().Script("AdNetwork.Load", {.error = {{5, "none"}}});
    Start();
    driver.Wait(Seconds(20));
    Bridge().Script("AdNetwork.Load", {.delay = std::chrono::seconds(1)});
    driver.Wait(5min);
    EXPECT_TRUE(game::FeatureHooks::IsRewardedVideoAvailable());
}

TEST_F(AdNetworksTest, FailedLoadsReportTheErrorOfThePartner) {
    Start();
    const auto properties = std::make_shared<StatsProps>();
    ServiceLocator::Analytics->AddProvider([properties](StatsAction action, const StatsProps& eventProperties) {
        if (action == StatsAction::interstitial_load_failed) *properties = eventProperties;
    });
    Bridge().Script(json::parse(R"({"AdNetwork.Load": {"error": 5, "message": "none", "details": "two were asked",
                                                     "partnerCode": 3, "partnerMessage": "out of tea"}})")
                        .as_object());
    // After this ad, the game tries to load the next one, which fails with the error above.
    WrapErrors(ServiceLocator::Ads->DisplayVideoInterstitial({"test"}));
    RunUntilIdle();
    EXPECT_EQ((*properties)[StatsProp::error_details], StatsValue("two were asked"));
    EXPECT_EQ((*properties)[StatsProp::ad_mediated_error], StatsValue("out of tea"));
    EXPECT_EQ((*properties)[StatsProp::ad_mediated_error_code], StatsValue(3));
}

TEST_F(AdNetworksTest, BidsAreRequestedAgainOnlyUnderAnExperiment) {
    Start();
    const auto settings = std::make_shared<AdSettings>(
        AdSettings{.AmazonAPSAppId = "app",
                   .AmazonAPSPlacements = {{.Unit = "slot", .FriendlyName = "video_interstitial"},
                                           {.Unit = "bar", .FriendlyName = "banner"}}});
    const struct {
        const char* name;
        std::map<std::string, int> variants;
        AdFormat format;
        bool hasBid;
        int requests, sentRequests;
    } cases[] = {
        {"a bid", {}, AdFormat::Interstitial, true, 3, 1},
        {"no bid", {}, AdFormat::Interstitial, false, 3, 1},
        {"failed requests are retried", {{"aps_retry_itt", 1}}, AdFormat::Interstitial, false, 1, 1 + 5},
        {"no retry after a bid", {{"aps_retry_itt", 1}}, AdFormat::Interstitial, true, 3, 1},
        {"failed requests for banners are retried", {{"aps_retry_banner", 1}}, AdFormat::Banner, false, 1, 1 + 6},
        {"no request without a slot", {}, AdFormat::Rewarded, true, 1, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SetVariants(c.variants);
        Bridge().Script("AdNetwork.RequestBid", c.hasBid
                                                    ? platform::DeviceBridge::ScriptedAnswer{.answer = "bid"}
                                                    : platform::DeviceBridge::ScriptedAnswer{.error = {{3, "none"}}});
        const auto previousRequests = CountCalls("AdNetwork.RequestBid");
        const auto bids = std::make_shared<AdBids>(settings);
        bids->Start();
        for (int i = 0; i < c.requests; ++i) {
            bids->Request(c.format, "unit");
            driver.Wait(Seconds(1));
        }
        for (int minute = 0; minute < 30; ++minute) engine->Step(1min);
        EXPECT_EQ(CountCalls("AdNetwork.RequestBid") - previousRequests, c.sentRequests);
        EXPECT_EQ(Bridge().CallsOf("AdNetwork.SetExtra").back().at("unit"), "unit")
            << "the bid is attached to the ad unit";
    }
    EXPECT_EQ(Bridge().CallsOf("AdNetwork.StartBidding")[0].at("appId"), "set")
        << "recorded calls must not contain keys";
}

TEST_F(AdNetworksTest, TheAdvisorRecommendsUnitsAndReceivesTheOutcome) {
    Start();
    SetVariants({{"nefta_integration_01", 1}});
    const auto settings = std::make_shared<AdSettings>(
        AdSettings{.NeftaApiKey = "key", .Placements = {{.Unit = "own", .FriendlyName = "OtherInterstitial"}}});
    const auto advisor = std::make_shared<AdAdvisor>(settings);
    advisor->DisableNetworkRetries();
    EXPECT_EQ(Bridge().CallsOf("AdNetwork.SetExtra").back().at("value"), "own");
    const struct {
        const char* name;
        platform::DeviceBridge::ScriptedAnswer answer;
        const char* unit;
        int reports;
    } cases[] = {{"an ad unit and a price", {.answer = {{"unit", "better"}, {"floorPrice", 2.}}}, "better", 1},
                 {"only a price", {.answer = {{"floorPrice", 2.}}}, "own", 1},
                 {"only an ad unit", {.answer = {{"unit", "better"}}}, "better", 0},
                 {"the response comes after the timeout",
                  {.answer = {{"unit", "better"}}, .delay = std::chrono::seconds(6)},
                  "own",
                  0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Bridge().Script("AdNetwork.GetAdvice", c.answer);
        const auto previousReports = CountCalls("AdNetwork.ReportToAdvisor");
        const auto unit = advisor->Recommend(AdFormat::Interstitial, "own");
        driver.Wait(Seconds(5.5));
        ASSERT_TRUE(unit.IsReady());
        EXPECT_EQ(unit.Result(), c.unit);
        advisor->ReportOutcome(AdFormat::Interstitial, unit.Result(), true);
        EXPECT_EQ(CountCalls("AdNetwork.ReportToAdvisor") - previousReports, c.reports);
    }
}

TEST_F(AdNetworksTest, RefusingAPartnerLimitsItsData) {
    for (const bool agrees : {true, false}) {
        Bridge().Script("ConsentGate.PartnerConsent", {.answer = {{"89", agrees}}});
        const auto previousCalls = CountCalls("ConsentGate.LimitPartnerData");
        Start();
        EXPECT_EQ(CountCalls("ConsentGate.LimitPartnerData") - previousCalls, agrees ? 0 : 1);
    }
}

TEST_F(AdNetworksTest, OnlyPlausibleRevenueIsRecorded) {
    Start();
    const struct {
        double revenue;
        const char* currency;
        int views, samples;
        double sum;
    } cases[] = {{.02, "USD", 1, 1, .02}, {.5, "EUR", 2, 1, .02}, {1e6, "USD", 2, 1, .02}, {NAN, "USD", 2, 1, .02}};
    const auto properties = std::make_shared<StatsProps>();
    ServiceLocator::Analytics->AddProvider([properties](StatsAction action, const StatsProps& eventProperties) {
        if (action == StatsAction::banner_impression_ecpm) *properties = eventProperties;
    });
    const double previousRevenue = Record().lifetime_ads_rev_dollars();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.revenue);
        RecordAdRevenueOfView({.Format = AdFormat::Banner,
                               .Unit = "bar",
                               .StatsName = "bar",
                               .AppKey = "ours",
                               .Info = {.revenue = c.revenue, .currency = c.currency}});
        EXPECT_EQ(Record().daily_banner_views(), c.views);
        EXPECT_EQ(Record().ad_revenue_records().at("banner").records_size(), c.samples);
        EXPECT_NEAR(Record().lifetime_ads_rev_dollars() - previousRevenue, c.sum, 1e-9);
    }
    EXPECT_EQ((*properties)[StatsProp::mediation_app_key], StatsValue("ours"));
}

TEST_F(AdNetworksTest, UnderAnExperimentReturningPlayersSeeAnAd) {
    Start();
    engine->Pause();
    engine->Resume(Seconds(60));
    RunUntilIdle();
    EXPECT_EQ(CountCalls("AdNetwork.Show"), 0);
    SetVariants({{"native_ads", 4}, {"app_open_ads", 1}});
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::Ads->IsAppOpenAdReady());
    EXPECT_EQ(CountCalls("AdNetwork.LoadNative"), 3) << "one native ad for each placement";
    engine->Pause();
    engine->Resume(Seconds(60));
    RunUntilIdle();
    EXPECT_EQ(CountCalls("AdNetwork.Show"), 1);
    Record().mutable_forced_presentations()->clear(); // simulates that the last ad was shown long ago
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::minutes(10));
    engine->Pause();
    engine->Resume(Seconds(60));
    RunUntilIdle();
    EXPECT_EQ(CountCalls("AdNetwork.Show"), 1) << "no ads during ad-free time";
    WrapErrors(Enqueue(game::CreateDummyCommand()));
    engine->Pause();
    engine->Resume(Seconds(1200)); // an absence of this length restarts the game
    RunUntilIdle();
    EXPECT_EQ(CountCalls("AdNetwork.Show"), 2);

    auto& nativeAds = *ServiceLocator::Ads->nativeAds;
    const std::string placement = "NativeEndTurn"; // a placement that the home screen does not use
    const auto* firstAd = nativeAds.ShowOrRefresh(placement);
    ASSERT_TRUE(firstAd);
    RunUntilIdle();
    EXPECT_EQ(nativeAds.ShowOrRefresh(placement), firstAd) << "the same ad stays for at least 10 s";
    const int previousViews = Record().daily_native_views();
    driver.Wait(Seconds(11));
    EXPECT_NE(nativeAds.ShowOrRefresh(placement), firstAd);
    EXPECT_GT(Record().daily_native_views(), previousViews);

    platform::Node& beside = *ServiceLocator::UI->AddHUDElement("UI/Carousel/NativeAdCarouselItem");
    beside.SetName("beside");
    beside.SetAnchoredPosition({9999, 0});
    engine->Step();
    EXPECT_NE(Read("beside/HeaderText"), "") << "the card is filled before it comes into view";
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::minutes(10));
    EXPECT_FALSE(nativeAds.ShowOrRefresh(placement)) << "no ads during ad-free time";
}

} // namespace client
