#include "app/util/TempFolder.h"
#include "platform/devices/AdNetwork.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/devices/ProductStore.h"
#include "platform/devices/SignInProviders.h"
#include "platform/devices/SystemServices.h"
#include "platform/devices/Telemetry.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

class FacilitiesTest : public testing::Test {
protected:
    ~FacilitiesTest() override { loop.CancelAllWaits(); }
    void Step(Seconds delta = 10ms) {
        loop.Advance(delta);
        loop.RunTimers();
    }
    template <class T> const T& Await(const Task<T>& task) {
        for (int i = 0; i < 10 && !task.IsReady(); ++i) Step();
        return task.Result();
    }
    void Script(const char* text) { devices.bridge.Script(json::parse(text).as_object()); }

    struct Listener : Object {};

    MainLoop& loop = MainLoop::Get();
    client::TempFolder folder;
    Devices devices{{folder.Path()}};
    const std::shared_ptr<Listener> listener = std::make_shared<Listener>();
};

TEST_F(FacilitiesTest, ReportsTheEventsOfAdsInOrder) {
    std::string events;
    devices.ads.events.Add(*listener, [&](const AdEvent& event) { events += fmt::format("{} ", int(event.kind)); });
    const auto play = [&](AdFormat format) {
        events.clear();
        devices.ads.Load(format, "unit");
        Step();
        devices.ads.Show(format, "unit");
        for (int i = 0; i < 3; ++i) Step();
        return events;
    };
    const auto textOf = [](std::initializer_list<AdEvent::Kind> kinds) {
        std::string text;
        for (const auto kind : kinds) text += fmt::format("{} ", int(kind));
        return text;
    };
    using enum AdEvent::Kind;
    EXPECT_EQ(play(AdFormat::Interstitial), textOf({Loaded, Displayed, RevenuePaid, Hidden}));
    EXPECT_EQ(play(AdFormat::Rewarded), textOf({Loaded, Displayed, RevenuePaid, RewardEarned, Hidden}));
    EXPECT_FALSE(devices.ads.IsReady("unit")) << "a loaded ad can be shown only once";
    Script(R"({"AdNetwork.Show": {"answer": {"finishes": false, "clicks": true}, "times": 1}})");
    EXPECT_EQ(play(AdFormat::Rewarded), textOf({Loaded, Displayed, Clicked, RevenuePaid, Hidden}));
    Script(R"({"AdNetwork.Load": {"error": 204}})");
    EXPECT_EQ(play(AdFormat::Interstitial), textOf({LoadFailed, DisplayFailed}));
}

TEST_F(FacilitiesTest, BannersLoadOnlyWhileShown) {
    int loaded = 0;
    devices.ads.events.Add(*listener, [&](const AdEvent& event) { loaded += event.kind == AdEvent::Loaded; });
    devices.ads.CreateView(AdFormat::Banner, "bar", "BottomCenter");
    Step();
    EXPECT_EQ(loaded, 0);
    devices.ads.ShowView("bar");
    devices.ads.ShowView("bar");
    Step();
    EXPECT_EQ(loaded, 1);
    devices.ads.ReloadView("bar");
    devices.ads.DestroyView("bar");
    Step();
    EXPECT_EQ(loaded, 1);
}

TEST_F(FacilitiesTest, AsksForConsentWhereRequiredAndSavesIt) {
    Script(R"({"ConsentGate.UpdateInformation": [{"error": 1, "times": 1}, {"answer": true}]})");
    Await(devices.consent.UpdateInformation({}, false));
    EXPECT_FALSE(devices.consent.CanRequestAds()) << "no ads before the player's region is known";
    Await(devices.consent.UpdateInformation({}, false));
    Await(devices.consent.ShowFormIfRequired());
    EXPECT_EQ(devices.consent.Status(), ConsentStatus::NotRequired)
        << "no form outside of regions that require consent";
    EXPECT_TRUE(devices.consent.CanRequestAds());

    Script(R"({"ConsentGate.IsRequired": {"answer": true},
               "ConsentGate.ShowForm": [{"error": 1, "times": 1}, {"answer": false}]})");
    EXPECT_FALSE(Await(devices.consent.ShowFormIfRequired()));
    EXPECT_EQ(devices.consent.Status(), ConsentStatus::Required)
        << "if the form fails to open, consent is still required";
    EXPECT_FALSE(devices.consent.CanRequestAds());
    EXPECT_TRUE(Await(devices.consent.ShowFormIfRequired()));
    EXPECT_EQ(devices.consent.Status(), ConsentStatus::Obtained);
    EXPECT_FALSE(devices.consent.CanRequestAds());
    EXPECT_TRUE(devices.store.sharedPreferences.GetString("IABTCF_AddtlConsent").starts_with("2~~"));
    Await(devices.consent.ShowOptions());
    EXPECT_FALSE(devices.consent.CanRequestAds()) << "closing the options without a choice changes nothing";
    Script(R"({"ConsentGate.ShowOptions": {"answer": true}})");
    Await(devices.consent.ShowOptions());
    EXPECT_TRUE(devices.consent.CanRequestAds());

    EXPECT_TRUE(Devices({folder.Path()}).consent.CanRequestAds());
    devices.consent.Reset();
    EXPECT_EQ(devices.consent.Status(), ConsentStatus::Required);
    EXPECT_EQ(Devices({folder.Path()}).consent.Status(), ConsentStatus::Unknown);
}

TEST_F(FacilitiesTest, PurchasesStayUnfinishedUntilFinishIsCalled) {
    const auto catalogue = Await(devices.products.LoadCatalogue({{.id = "vip", .price = 4.99, .periodDays = 7}}));
    EXPECT_EQ(catalogue->at(0).priceText, "$4.99");
    Script(R"({"DeviceHost.Facts": {"answer": {"locale": "de_DE"}}})");
    EXPECT_EQ(Await(devices.products.LoadCatalogue(*catalogue))->at(0).priceText, "4,99\u00a0$")
        << "the locale changes the format, not the currency";
    Script(R"({"ProductStore.Buy": [{"answer": false, "times": 1}, {"answer": true}]})");
    EXPECT_EQ(Await(devices.products.Buy(catalogue->at(0))).error().code, ProductStore::cancelled);
    EXPECT_TRUE(devices.products.UnfinishedPurchases().empty());
    const auto bought = Await(devices.products.Buy(catalogue->at(0)));

    Devices restarted({folder.Path()});
    ASSERT_EQ(restarted.products.UnfinishedPurchases().size(), 1u);
    EXPECT_EQ(restarted.products.UnfinishedPurchases()[0].receipt, bought->receipt);
    restarted.products.Finish(*bought);
    EXPECT_TRUE(Devices({folder.Path()}).products.UnfinishedPurchases().empty());
    ASSERT_EQ(restarted.products.Subscriptions().size(), 1u);
    EXPECT_EQ(restarted.products.Subscriptions()[0].productId, "vip");
    const Time subscriptionEnd = restarted.products.Subscriptions()[0].endsAt;
    Await(restarted.products.Buy(catalogue->at(0)));
    EXPECT_EQ(restarted.products.Subscriptions()[0].endsAt, subscriptionEnd + std::chrono::days(7))
        << "a second purchase extends the subscription";

    for (const int error : {0, int(ProductStore::pending)}) {
        restarted.bridge.Script("ProductStore.Buy", {.error = DeviceError{error}, .times = 1});
        EXPECT_FALSE(Await(restarted.products.Buy(catalogue->at(0))));
        EXPECT_EQ(restarted.products.IsPending("vip"), error == ProductStore::pending);
    }
    Devices restartedAgain({folder.Path()});
    restartedAgain.products.PayPendingPurchases();
    EXPECT_FALSE(restartedAgain.products.IsPending("vip")) << "paying a pending purchase completes it";
    Devices lastRestart({folder.Path()});
    EXPECT_FALSE(lastRestart.products.IsPending("vip")) << "a completed purchase does not become pending again";
    EXPECT_EQ(lastRestart.products.UnfinishedPurchases().size(), 2u);
    EXPECT_EQ(lastRestart.products.Subscriptions()[0].endsAt, subscriptionEnd + std::chrono::days(14));

    create_directory(folder / "Purchases.json.new"); // makes saving fail, as on a full disk
    EXPECT_FALSE(Await(lastRestart.products.Buy(catalogue->at(0))));
    EXPECT_EQ(lastRestart.products.UnfinishedPurchases().size(), 2u);
    EXPECT_EQ(Devices({folder.Path()}).products.Subscriptions()[0].endsAt, subscriptionEnd + std::chrono::days(14))
        << "a failed purchase does not extend the subscription";
    lastRestart.products.Finish(lastRestart.products.UnfinishedPurchases()[0]);
    EXPECT_EQ(lastRestart.products.UnfinishedPurchases().size(), 1u)
        << "of two purchases of a product, only one is finished";
}

TEST_F(FacilitiesTest, OnlyOurLinksOpenTheGame) {
    std::vector<OpenedLink> links;
    devices.messages.linkOpened.Add(*listener, [&](const OpenedLink& link) { links.push_back(link); });
    devices.messages.SetLinkOrigins({"https://play.example"});
    EXPECT_FALSE(devices.messages.OpenLink("https://play.example.evil/?a=b"));
    EXPECT_TRUE(devices.messages.OpenLink("https://play.example/x?AppAction=Go&=1&flag&token=a%2Bb="));
    EXPECT_TRUE(devices.messages.OpenLink("https://play.example/47/abcp"));
    EXPECT_TRUE(links.empty());
    Step();
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].query, (std::map<std::string, std::string>{{"AppAction", "Go"}, {"token", "a+b="}}));
    EXPECT_EQ(links[1].rawQuery, links[1].url);
}

TEST_F(FacilitiesTest, RespondersReplaceTheDevicesAnswers) {
    EXPECT_EQ(Await(devices.signIn.LogInSecondKind())->token, "test:robin");
    devices.bridge.Serve("SignInProviders.SecondKind", [](json::object) -> Task<DeviceResult<json::value>> {
        co_await NextFrame(); // answers in a later frame, as a player would
        ExternalIdentity anna{.token = "test:anna"};
        co_return json::value_from(anna);
    });
    EXPECT_EQ(Await(devices.signIn.LogInSecondKind())->token, "test:anna");
}

TEST_F(FacilitiesTest, RecordedCallsContainNoSecrets) {
    devices.bridge.RecordTo(folder / "calls.txt");
    devices.telemetry.product.Start("key-1");
    Await(devices.signIn.StartSocialNetwork("app-1", ""));
    Await(devices.signIn.LogInToSocialNetworkLimited({"email"}, "nonce-1"));
    Await(devices.ads.Start("key-2", "player-1", {}));
    std::stringstream calls;
    calls << std::ifstream(folder / "calls.txt").rdbuf();
    EXPECT_TRUE(calls.str().contains(R"(StartSocialNetwork {"appId":"set","clientToken":"empty"})")) << calls.str();
    for (const char* secret : {"key-", "app-1", "nonce-", "player-"}) EXPECT_FALSE(calls.str().contains(secret));
}

TEST_F(FacilitiesTest, CallbackCompletesOrSuppressesCrashReports) {
    const auto countReports = [&] {
        const std::filesystem::path reportFolder = folder / "CrashReports";
        return exists(reportFolder) ? std::distance(std::filesystem::directory_iterator(reportFolder), {}) : 0;
    };
    devices.telemetry.ReportError("nobody listens yet");
    std::size_t maxBreadcrumbs = 0;
    devices.telemetry.StartCrashReporter("token", "dev", [&](CrashReport& report) {
        report.userName = "Robin";
        maxBreadcrumbs = std::max(maxBreadcrumbs, report.breadcrumbs.size());
        return !report.breadcrumbs.empty();
    });
    devices.telemetry.ReportError("held back");
    EXPECT_EQ(countReports(), 0);
    devices.telemetry.LeaveBreadcrumb("opened the kettle");
    devices.telemetry.ReportError("steam");
    EXPECT_EQ(countReports(), 1);
    for (int frame = 0; frame < 120; ++frame) {
        MainLoop::Get().Advance(Seconds(.1));
        devices.telemetry.LeaveBreadcrumb("opened it again");
        devices.telemetry.ReportError("again");
    }
    EXPECT_EQ(countReports(), 100);
    EXPECT_EQ(maxBreadcrumbs, 50u);
}

TEST_F(FacilitiesTest, CropsTheMiddleOfAPicture) {
    auto picture = std::make_shared<Bitmap>(40, 20);
    picture->Fill({1, 0, 0, 1});
    for (int y = 0; y < 20; ++y)
        for (int x = 10; x < 30; ++x) picture->Edit()[y * 40 + x] = ToPixel({0, 0, 1, 1});
    const auto square = Await(devices.systemServices.CropPicture(picture, 10));
    EXPECT_EQ(square->Width(), 10);
    EXPECT_EQ(square->Height(), 10);
    EXPECT_GT(square->At(1, 1).b, .9);
    EXPECT_GT(square->At(8, 8).b, .9);
    Script(R"({"SystemServices.CropPicture": {"answer": false}})");
    EXPECT_EQ(Await(devices.systemServices.CropPicture(picture, 10)), nullptr);
}

} // namespace platform
