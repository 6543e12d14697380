#include "ads/videos/RewardedVideo.h"

#include "ads/videos/AdMediationManager.h"
#include "app/Environment.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "platform/input/RecentInput.h"
#include "platform/sound/Sound.h"
#include "state/Grants.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

namespace json = platform::json;
using platform::AdEvent;
using platform::AdFormat;
using platform::Devices;

class RewardedVideoTest : public RunningGameTest {
protected:
    static platform::DetachedTask<game::WatchedVideo> Watch() {
        return WatchRewardedVideo(
            {.Reason = "test",
             .Placement = "test",
             .Reward = {game::CreateRewardGrantsCommand({Reward(game::ResourceGrant, game::KnownETs::Coins, 7)},
                                                        game::GrantContextType::Admin)}});
    }
    static void Behave(json::object viewing) { Devices::Get().bridge.Script("AdNetwork.Show", {.answer = viewing}); }
    static std::size_t Shown() { return Devices::Get().bridge.CallsOf("AdNetwork.Show").size(); }
    static void ExpectAllIsBack() {
        EXPECT_FALSE(LoadingScreen::IsShowing());
        EXPECT_FALSE(GameState::IsBeginningAd);
        EXPECT_TRUE(game::FeatureHooks::IsRewardedVideoAvailable()) << "the next video is loaded";
    }
    const int before = CoinsHeld();
};

TEST_F(RewardedVideoTest, PaysWhoWatchesToTheEnd) {
    for (const bool finishes : {false, true}) {
        SCOPED_TRACE(finishes);
        // Some networks report the reward only after the video has ended.
        Devices::Get().bridge.Script("AdNetwork.Show", {.answer = {{"finishes", finishes}, {"rewardLate", .3}},
                                                        .delay = std::chrono::minutes(1)});
        const std::string deed = GameState::Player->record.last_deed();
        const auto watched = Watch();
        driver.Wait(platform::Seconds(1));
        platform::ResetLastInput(); // simulates that the player does not touch the screen during the video
        for (int i = 0; i < 6; ++i) engine->Step(platform::Seconds(10));
        RunUntilIdle();
        EXPECT_EQ(GameState::Player->record.last_deed() != deed, finishes)
            << "a rewarded video must be recorded as an action of the player";
        EXPECT_EQ(bool(watched.Result()), finishes);
        EXPECT_EQ(watched.Result().Given.size(), finishes ? 1U : 0U);
        EXPECT_EQ(CoinsHeld(), before + (finishes ? 7 : 0));
        ExpectAllIsBack();
    }
}

TEST_F(RewardedVideoTest, TwoTapsPlayOne) {
    const auto first = Watch(), second = Watch();
    RunUntilIdle();
    EXPECT_TRUE(first.Result());
    EXPECT_FALSE(second.Result());
    EXPECT_EQ(Shown(), 1U);
    EXPECT_EQ(CoinsHeld(), before + 7);
    ExpectAllIsBack();
}

TEST_F(RewardedVideoTest, SaysSoWhenItFails) {
    Devices::Get().bridge.Script("AdNetwork.Show", {.error = platform::DeviceError{5, "no picture"}});
    const auto watched = Watch();
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
    driver.Back();
    RunUntilIdle();
    EXPECT_FALSE(watched.Result());
    EXPECT_EQ(CoinsHeld(), before);
    ExpectAllIsBack();
}

TEST_F(RewardedVideoTest, APlateStandsForTheNetwork) {
    SimulateAds();
    for (const char* button : {"finish", "close"}) {
        SCOPED_TRACE(button);
        const auto watched = Watch();
        RunUntilIdle();
        Tap("AdPlateDialog/click");
        Tap(std::string("AdPlateDialog/") + button);
        EXPECT_EQ(bool(watched.Result()), button == std::string("finish"));
        ExpectAllIsBack();
    }
    EXPECT_EQ(CoinsHeld(), before + 7);
}

TEST_F(RewardedVideoTest, AnInterstitialThatPaysMoreStandsInAndPaysOnceSeen) {
    Behave({{"finishes", false}});
    for (const char* format : {"Rewarded", "Interstitial"}) {
        const auto watched = Watch();
        RunUntilIdle();
        EXPECT_EQ(Devices::Get().bridge.CallsOf("AdNetwork.Show").back().at("format"), format);
        EXPECT_EQ(bool(watched.Result()), format == std::string("Interstitial"));
        Devices::Get().bridge.Script("AdNetwork.Load", {.answer = {{"revenue", .02}}});
        // Makes the game load another interstitial, which has a higher CPM.
        WrapErrors(ServiceLocator::Ads->DisplayVideoInterstitial({"test"}));
        RunUntilIdle();
    }
}

TEST_F(RewardedVideoTest, AQuestionStandsForItInTestEnvironments) {
    Environment::Current->ToggleAdTestModeOverride();
    EXPECT_EQ(Environment::Current->DoSimulatedAds(), true);
    driver.Wait(platform::Seconds(16));
    for (const char* button : {"ConfirmDialog/GreyButton", "ConfirmDialog/GreenButton"}) {
        const auto watched = Watch();
        RunUntilIdle();
        Tap(button);
        EXPECT_EQ(bool(watched.Result()), button == std::string("ConfirmDialog/GreenButton"));
    }
    EXPECT_EQ(CoinsHeld(), before + 7);
    EXPECT_EQ(Shown(), 0U);
}

TEST_F(RewardedVideoTest, ARestartEndsTheSilenceOfAnAdThatIsLost) {
    Behave({{"ends", false}}); // simulates that the network never reports the end of the video
    (void)Watch();
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(platform::Sound::Get().IsMuted());
    MainGame::Instance->Restart();
    RunUntilIdle();
    EXPECT_FALSE(platform::Sound::Get().IsMuted());
    ExpectAllIsBack();
}

/// Ad networks may report a reward late, twice, or for another ad. Each video must still be rewarded exactly once.
TEST_F(RewardedVideoTest, EachReportPaysForItsOwnVideoOnce) {
    static platform::Promise<bool> isClosed;
    isClosed = {};
    Devices::Get().bridge.Serve("AdNetwork.Show",
                                [](json::object) -> platform::Task<platform::DeviceAnswer<json::value>> {
                                    co_await isClosed.Wait();
                                    co_return json::parse(R"({"finishes": false, "clicks": false})");
                                });
    const auto send = [](AdEvent::Kind kind, const std::string& unit) {
        Devices::Get().ads.events({kind, AdFormat::Rewarded, unit, {}, {}});
    };
    const auto watched = Watch();
    driver.Wait(platform::Seconds(1));
    ASSERT_EQ(Shown(), 1U);
    const std::string unit(Devices::Get().bridge.CallsOf("AdNetwork.Show")[0].at("unit").as_string());
    send(AdEvent::RewardEarned, "another");
    driver.Wait(platform::Seconds(.1));
    EXPECT_EQ(CoinsHeld(), before);
    for (int i = 0; i < 2; ++i) send(AdEvent::RewardEarned, unit);
    driver.Wait(platform::Seconds(.1));
    EXPECT_EQ(CoinsHeld(), before + 7) << "the reward is granted at once, in case the player closes the app";
    AdEvent paid{AdEvent::RevenuePaid, AdFormat::Rewarded, unit, {}, {}};
    paid.info.revenue = .02;
    for (int i = 0; i < 2; ++i) Devices::Get().ads.events(paid);
    EXPECT_EQ(GameState::Player->record.daily_rv_views(), 1) << "a repeated revenue report is ignored";
    isClosed.Resolve(true);
    RunUntilIdle();
    EXPECT_TRUE(watched.Result());

    const auto next = Watch(); // this video is closed immediately, so it earns no reward
    driver.Wait(platform::Seconds(.2));
    send(AdEvent::Hidden, "another");
    RunUntilIdle();
    send(AdEvent::RewardEarned, unit); // this report arrives after the video was closed
    RunUntilIdle();
    EXPECT_FALSE(next.Result());
    EXPECT_EQ(CoinsHeld(), before + 7);
    ExpectAllIsBack();
}

} // namespace client
