#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "analytics/consent/ConsentData.h"
#include "analytics/providers/ThirdPartyAnalytics.h"
#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"

#include <gmock/gmock.h>
#include <random>

namespace client {

using platform::Devices;
using testing::ElementsAre;

class AnalyticsTest : public testing::Test {
protected:
    AnalyticsTest() {
        Devices::Use({folder.Path()});
        Environment::Current = std::make_shared<Environment>();
        ServiceLocator::Compliance = compliance;
        ServiceLocator::Analytics = analytics;
        analytics->AddProvider(std::make_shared<ProductAnalytics>(Devices::Get().telemetry.product, "Amplitude"));
        analytics->AddProvider(std::make_shared<MessagingAnalytics>(Devices::Get().telemetry.messaging, "Firebase"));
    }
    ~AnalyticsTest() override {
        ServiceLocator::Analytics.reset();
        ServiceLocator::Compliance.reset();
        Environment::Current.reset();
        platform::MainLoop::Get().CancelAllWaits();
    }

    /// Asks for the player's consent as at start-up. `agrees` is the player's answer.
    void AskForConsent(bool isRequired, bool agrees = true) {
        Devices::Get().bridge.Script("ConsentGate.IsRequired", {.answer = isRequired});
        Devices::Get().bridge.Script("ConsentGate.ShowForm", {.answer = agrees});
        const auto asked = compliance->Init(true);
        for (int i = 0; i < 20 && !asked.IsReady(); ++i) PassFrame();
        EXPECT_TRUE(asked.IsReady());
    }
    void PassFrame() {
        platform::MainLoop& loop = platform::MainLoop::Get();
        loop.Advance(platform::Seconds(1. / 60));
        loop.RunReady();
        loop.RunTimers();
        loop.RunEndOfFrame();
        compliance->Update();
        analytics->Update();
    }
    /// Returns the names of the events sent to an external service.
    static std::vector<std::string> SentEvents(std::string_view service = "Product") {
        std::vector<std::string> names;
        for (const auto& call : Devices::Get().bridge.CallsOf(fmt::format("Telemetry.{}.Event", service)))
            names.emplace_back(call.at("name").as_string());
        return names;
    }
    static void Count(StatsAction action) { Stats::Count(action); }

    TempFolder folder;
    const std::shared_ptr<ComplianceManager> compliance = std::make_shared<ComplianceManager>();
    const std::shared_ptr<AnalyticsManager> analytics = std::make_shared<AnalyticsManager>();
};

TEST_F(AnalyticsTest, NothingLeavesTheDeviceBeforeThePlayerAgrees) {
    const auto isSilent = [] {
        return std::ranges::none_of(Devices::Get().bridge.Calls(),
                                    [](const auto& call) { return call.operation.starts_with("Telemetry."); });
    };
    analytics->SetUserId(7);
    Count(StatsAction::application_start);
    PassFrame();
    EXPECT_TRUE(isSilent());
    AskForConsent(true, false);
    Count(StatsAction::dau);
    PassFrame();
    EXPECT_TRUE(isSilent()) << "nothing is sent after the player has refused";

    Devices::Get().bridge.Script("ConsentGate.ShowOptions", {.answer = true});
    const auto options = compliance->OnPrivacySettingsClicked();
    for (int i = 0; i < 20 && !options.IsReady(); ++i) PassFrame();
    EXPECT_TRUE(options.Result());
    Count(StatsAction::panic);
    EXPECT_THAT(SentEvents(), ElementsAre("cmp_privacy_settings_result", "panic"))
        << "events from before the consent are discarded";
    EXPECT_EQ(Devices::Get().bridge.CallsOf("Telemetry.Product.SetUserId").size(), 1u) << "the user id is still sent";

    Devices::Get().bridge.Script("ConsentGate.ShowOptions", {.answer = false});
    const auto refusal = compliance->OnPrivacySettingsClicked();
    for (int i = 0; i < 20 && !refusal.IsReady(); ++i) PassFrame();
    Count(StatsAction::panic);
    EXPECT_EQ(SentEvents().size(), 2u);
}

TEST_F(AnalyticsTest, EventsAreQueuedUntilThePlayerAnswers) {
    for (int i = 0; i < 600; ++i) Count(StatsAction::panic);
    AskForConsent(false);
    PassFrame();
    const auto events = SentEvents();
    EXPECT_EQ(std::ranges::count(events, "panic"), 500) << "only the latest events are kept";
    EXPECT_EQ(events.back(), "cmp_consent_result");
    AskForConsent(false); // simulates the next start of the game
    PassFrame();
    EXPECT_EQ(std::ranges::count(SentEvents(), "cmp_consent_result"), 1) << "the consent form was not shown again";
    Count(StatsAction::install);
    EXPECT_EQ(SentEvents("Messaging").back(), "install");
}

TEST_F(AnalyticsTest, ASilentConsentServiceDoesNotHoldUpTheStart) {
    Devices::Get().bridge.Script("ConsentGate.UpdateInformation", {.answer = true, .delay = std::chrono::hours(1)});
    const auto asked = compliance->Init(true);
    for (int i = 0; i < 60 * 11 && !asked.IsReady(); ++i) PassFrame();
    EXPECT_TRUE(asked.IsReady());
    EXPECT_NE(compliance->CurrentPermission(), ComplianceManager::Permission::Given);
}

TEST_F(AnalyticsTest, OpenConsentFormDoesNotCountAsAwaitedRequest) {
    ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
    Devices::Get().bridge.Script("ConsentGate.IsRequired", {.answer = true});
    Devices::Get().bridge.Script("ConsentGate.ShowForm", {.answer = true, .delay = std::chrono::hours(1)});
    const auto asked = compliance->Init(true);
    EXPECT_TRUE(ServiceLocator::Requests->IsAwaited());
    for (int i = 0; i < 5; ++i) PassFrame();
    EXPECT_FALSE(asked.IsReady());
    EXPECT_FALSE(ServiceLocator::Requests->IsAwaited()) << "requests would time out while the player reads the form";
    ServiceLocator::Requests.reset();
}

TEST_F(AnalyticsTest, FailingServiceAffectsNoOtherAndPropertiesAreSentOnce) {
    struct Broken : AnalyticsProvider {
        std::string_view Section() const override { return "Broken"; }
        void Count(std::string_view, const StatsProps&) override { throw std::runtime_error("no room"); }
    };
    analytics->AddProvider(std::make_shared<Broken>());
    analytics->AddProvider(std::make_shared<MessagingAnalytics>(Devices::Get().telemetry.messaging, "Second"));
    int describeCalls = 0;
    analytics->describePlayer = [&](const auto& set) {
        ++describeCalls;
        set(StatsUserProp::coins_balance, 5);
    };
    AskForConsent(false);
    for (int frame = 0; frame < 2; ++frame) {
        for (int i = 0; i < 3; ++i) Count(StatsAction::panic);
        PassFrame();
    }
    const auto events = SentEvents("Messaging");
    EXPECT_EQ(std::ranges::count(events, "panic"), 12) << "both services receive all events";
    EXPECT_EQ(describeCalls, 2);
    const auto calls = Devices::Get().bridge.CallsOf("Telemetry.Product.SetUserProperty");
    EXPECT_EQ(std::ranges::count_if(calls, [](const auto& call) { return call.at("name") == "coins_balance"; }), 1);
}

TEST_F(AnalyticsTest, RewardedExperimentsAreSentOnlyToProductAnalytics) {
    AskForConsent(false);
    analytics->LogTarnwickExperiments({{"a", 1}, {"b", 2}});
    analytics->LogRewardedExperiments({{"c", 3}});
    Count(StatsAction::panic);
    PassFrame();
    const auto experimentsOf = [](const char* service) {
        json::value last;
        for (const auto& call : Devices::Get().bridge.CallsOf(fmt::format("Telemetry.{}.SetUserProperty", service)))
            if (call.at("name") == "fx_experiments") last = call.at("value");
        return last;
    };
    EXPECT_EQ(experimentsOf("Product"), "a_1,b_2,c_3");
    EXPECT_EQ(experimentsOf("Messaging"), "a_1,b_2");
}

TEST(SamplerTest, SamplingDependsOnTheUserId) {
    Sampler sampler = Sampler::ByUser();
    sampler.SetUserId(123456789); // for this user, events pass only if the sampling rate is above 89.77 %
    const auto rate = [&](const char* action) { return sampler.RateFor(action); };
    EXPECT_EQ(rate("econ_wallet"), 0);
    EXPECT_EQ(rate("banner_clicked"), 0);
    EXPECT_EQ(rate("panic"), 100);
    sampler.Configure(json::parse(R"({"BaseSampleRate": 50, "CountryModifiers": {"UNKNOWN": 0.5},
        "CountrySamplingExclusionActions": ["dau", 7], "Samplers": [{"Action": "dau", "Rate": 95}, {"Rate": -1}, 3]})")
                          .as_object());
    EXPECT_EQ(rate("dau"), 95);
    EXPECT_EQ(rate("panic"), 0);
    EXPECT_EQ(sampler.GetGlobalSampleRate(), 25);
    sampler.SetUserId(500);
    EXPECT_EQ(rate("panic"), 25);
    sampler.Configure({{"Enabled", false}});
    EXPECT_EQ(rate("dau"), 0);
}

TEST(ConsentDataTest, ParsesAdditionalConsent) {
    using ConsentData::ParseAdditionalConsent;
    const auto all = ParseAdditionalConsent("2~1.35.41~dv.9.21");
    ASSERT_TRUE(all);
    EXPECT_EQ(all->version, 2);
    EXPECT_THAT(all->consented, ElementsAre(1, 35, 41));
    EXPECT_THAT(all->disclosed, ElementsAre(9, 21));
    EXPECT_TRUE(ParseAdditionalConsent("2~~dv.9.21")->disclosed.empty());
    EXPECT_TRUE(ParseAdditionalConsent("2~1.35~dv.")->disclosed.empty());
    for (const char* broken : {"", "x", "2~1..35", "2~1~dv.x"}) EXPECT_FALSE(ParseAdditionalConsent(broken)) << broken;
    EXPECT_THAT(ConsentData::PositionsOfOnes("0101"), ElementsAre(2, 4));
    std::mt19937 dice(3);
    for (int i = 0; i < 100'000; ++i) {
        std::string text;
        for (auto length = dice() % 12; length > 0; --length) text += "012~.dv-\xff"[dice() % 10];
        (void)ParseAdditionalConsent(text);
    }
}

} // namespace client
