#include "ads/network/AdRecords.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "analytics/consent/ComplianceManager.h"
#include "game/GameTest.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"

namespace client {

namespace json = platform::json;
using platform::AdFormat;
using platform::Devices;
using platform::Seconds;
using namespace std::chrono_literals;

class AdNetworksTest : public GameTest {
protected:
    static platform::DeviceDesk& Desk() { return Devices::Get().desk; }
    static std::size_t Asked(const char* operation) { return Desk().CallsOf(operation).size(); }
    static void SetVariants(const std::map<std::string, int>& variants) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(variants)));
    }
    static game::Player& Record() { return GameState::Player->record; }
};

TEST_F(AdNetworksTest, ANetworkThatAnswersLateHoldsNobodyUp) {
    Desk().Script("AdNetwork.Start", {.answer = true, .delay = std::chrono::seconds(45)});
    Start();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
}

TEST_F(AdNetworksTest, WithoutConsentNoAdIsEvenAskedFor) {
    Desk().Script(json::parse(R"({"ConsentGate.IsRequired": {"answer": true},
                                  "ConsentGate.ShowForm": {"answer": false}})")
                      .as_object());
    Start();
    ASSERT_TRUE(ServiceLocator::Ads);
    driver.Wait(Seconds(60));
    EXPECT_EQ(Asked("AdNetwork.Start") + Asked("AdNetwork.Load") + Asked("AdNetwork.CreateView"), 0U);
    EXPECT_FALSE(game::FeatureHooks::IsRewardedVideoAvailable());

    Desk().Script("ConsentGate.ShowOptions", {.answer = true});
    WrapErrors(ServiceLocator::Compliance->OnPrivacySettingsClicked());
    ComeToRest();
    EXPECT_TRUE(game::FeatureHooks::IsRewardedVideoAvailable()) << "a late yes counts at once";
}

/// The game has gone on, and the reward still arrives, unless what it was for is over.
TEST_F(AdNetworksTest, ALateRewardIsGivenAsLongAsItFits) {
    Start();
    const int before = CoinsHeld();
    Desk().Script("AdNetwork.Show", {.answer = {{"rewardLate", 3.}, {"rewards", 2}}});
    const auto watch = [](game::PlayerCommand reward) {
        return WatchRewardedVideo({.Reason = "test", .Placement = "test", .Reward = {std::move(reward)}});
    };
    const auto watched = watch(game::CreateRewardGrantsCommand({Reward(game::ResourceGrant, game::KnownETs::Coins, 7)},
                                                               game::GrantContextType::Admin));
    driver.Wait(Seconds(2));
    EXPECT_FALSE(watched.Result());
    ComeToRest();
    EXPECT_EQ(CoinsHeld(), before + 7);
    const auto refused = watch(game::Command(game::ClaimAdLadderRewardCommand())); // of no ladder: it would fail
    ComeToRest();
    EXPECT_FALSE(refused.Result());
    EXPECT_TRUE(Enqueue(game::CreateDummyCommand()).Result().successful()) << "the game goes on";
}

TEST_F(AdNetworksTest, EachPaidViewIsKeptOnceAndOnlyWhenItIsPlausible) {
    Start();
    const struct {
        double revenue;
        const char* currency;
        int views, samples;
        double sum;
    } cases[] = {{.02, "USD", 1, 1, .02}, {.5, "EUR", 2, 1, .02}, {1e6, "USD", 2, 1, .02}, {NAN, "USD", 2, 1, .02}};
    const double before = Record().lifetime_ads_rev_dollars();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.revenue);
        RecordPaidView({.Format = AdFormat::Banner,
                        .Unit = "bar",
                        .StatsName = "bar",
                        .Info = {.revenue = c.revenue, .currency = c.currency}});
        EXPECT_EQ(Record().daily_banner_views(), c.views);
        EXPECT_EQ(Record().ad_revenue_records().at("banner").records_size(), c.samples);
        EXPECT_NEAR(Record().lifetime_ads_rev_dollars() - before, c.sum, 1e-9);
    }
}

TEST_F(AdNetworksTest, WhoComesBackIsGreetedByAnAdUnderAnExperiment) {
    Start();
    engine->Pause();
    engine->Resume(Seconds(60));
    ComeToRest();
    EXPECT_EQ(Asked("AdNetwork.Show"), 0U);
    SetVariants({{"native_ads", 4}, {"app_open_ads", 1}});
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    ComeToRest();
    EXPECT_TRUE(ServiceLocator::Ads->IsAppOpenAdReady());
    EXPECT_EQ(Asked("AdNetwork.LoadNative"), 3U) << "one for each place";
    engine->Pause();
    engine->Resume(Seconds(60));
    ComeToRest();
    EXPECT_EQ(Asked("AdNetwork.Show"), 1U);

    auto& natives = *ServiceLocator::Ads->natives;
    const std::string place = "NativeEndTurn"; // home shows its own
    const auto* first = natives.ShowOrRefresh(place);
    ASSERT_TRUE(first);
    ComeToRest();
    EXPECT_EQ(natives.ShowOrRefresh(place), first) << "it stays for a while";
    const int before = Record().daily_native_views();
    driver.Wait(Seconds(11));
    EXPECT_NE(natives.ShowOrRefresh(place), first);
    EXPECT_GT(Record().daily_native_views(), before);
}

} // namespace client
