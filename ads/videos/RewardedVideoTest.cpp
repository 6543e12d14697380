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
    static platform::DetachedTask<game::WatchedVideo> WatchVideo() {
        return WatchRewardedVideo(
            {.Reason = "test",
             .Placement = "test",
             .Reward = {game::CreateRewardGrantsCommand({Reward(game::ResourceGrant, game::KnownETs::Coins, 7)},
                                                        game::GrantContextType::Admin)}});
    }
    static void ScriptNextVideo(json::object viewing) {
        Devices::Get().bridge.Script("AdNetwork.Show", {.answer = viewing});
    }
    static std::size_t CountShownAds() { return Devices::Get().bridge.CallsOf("AdNetwork.Show").size(); }
    static void ExpectGameIsReadyAgain() {
        EXPECT_FALSE(LoadingScreen::IsShowing());
        EXPECT_FALSE(GameState::IsBeginningAd);
        EXPECT_TRUE(game::FeatureHooks::IsRewardedVideoAvailable()) << "the next video is loaded";
    }
    const int initialCoins = CoinsHeld();
};

TEST_F(RewardedVideoTest, OnlyFinishedVideosAreRewarded) {
    for (const bool finishes : {false, true}) {
        SCOPED_TRACE(finishes);
        // Some networks report the reward only after the video has ended.
        Devices::Get().bridge.Script("AdNetwork.Show", {.answer = {{"finishes", finishes}, {"rewardLate", .3}},
                                                        .delay = std::chrono::minutes(1)});
        const std::string previousDeed = GameState::Player->record.last_deed();
        const auto watched = WatchVideo();
        driver.Wait(platform::Seconds(1));
        platform::ResetLastInput(); // simulates that the player does not touch the screen during the video
        for (int i = 0; i < 6; ++i) engine->Step(platform::Seconds(10));
        RunUntilIdle();
        EXPECT_EQ(GameState::Player->record.last_deed() != previousDeed, finishes)
            << "a rewarded video must be recorded as an action of the player";
        EXPECT_EQ(bool(watched.Result()), finishes);
        EXPECT_EQ(watched.Result().Given.size(), finishes ? 1U : 0U);
        EXPECT_EQ(CoinsHeld(), initialCoins + (finishes ? 7 : 0));
        ExpectGameIsReadyAgain();
    }
}

TEST_F(RewardedVideoTest, ADoubleTapShowsOneVideo) {
    const auto first = WatchVideo(), second = WatchVideo();
    RunUntilIdle();
    EXPECT_TRUE(first.Result());
    EXPECT_FALSE(second.Result());
    EXPECT_EQ(CountShownAds(), 1U);
    EXPECT_EQ(CoinsHeld(), initialCoins + 7);
    ExpectGameIsReadyAgain();
}

TEST_F(RewardedVideoTest, AFailureIsShownToThePlayer) {
    Devices::Get().bridge.Script("AdNetwork.Show", {.error = platform::DeviceError{5, "no picture"}});
    const auto watched = WatchVideo();
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
    driver.Back();
    RunUntilIdle();
    EXPECT_FALSE(watched.Result());
    EXPECT_EQ(CoinsHeld(), initialCoins);
    ExpectGameIsReadyAgain();
}

TEST_F(RewardedVideoTest, DesktopsShowAnAdOfTheGame) {
    SimulateAds();
    for (const std::string button : {"finish", "close", "back key"}) {
        SCOPED_TRACE(button);
        const auto watched = WatchVideo();
        RunUntilIdle();
        Tap("AdPlateDialog/click");
        if (button == "back key") {
            driver.Back();
            RunUntilIdle();
        } else
            Tap("AdPlateDialog/" + button);
        EXPECT_EQ(bool(watched.Result()), button == "finish");
        ExpectGameIsReadyAgain();
    }
    EXPECT_EQ(CoinsHeld(), initialCoins + 7);
}

TEST_F(RewardedVideoTest, AnInterstitialWithAHigherCpmReplacesTheVideo) {
    ScriptNextVideo({{"finishes", false}});
    for (const char* format : {"Rewarded", "Interstitial"}) {
        const auto watched = WatchVideo();
        RunUntilIdle();
        EXPECT_EQ(Devices::Get().bridge.CallsOf("AdNetwork.Show").back().at("format"), format);
        EXPECT_EQ(bool(watched.Result()), format == std::string("Interstitial"));
        Devices::Get().bridge.Script("AdNetwork.Load", {.answer = {{"revenue", .02}}});
        // Uses up the loaded interstitial. The game then loads another one, with the revenue set above, which is higher
        // than the video's.
        WrapErrors(ServiceLocator::Ads->DisplayVideoInterstitial({"test"}));
        RunUntilIdle();
    }
}

TEST_F(RewardedVideoTest, TestEnvironmentsSimulateVideosWithADialog) {
    Environment::Current->ToggleAdTestModeOverride();
    EXPECT_EQ(Environment::Current->DoSimulatedAds(), true);
    driver.Wait(platform::Seconds(16));
    for (const char* button : {"ConfirmDialog/GreyButton", "ConfirmDialog/GreenButton"}) {
        const auto watched = WatchVideo();
        RunUntilIdle();
        Tap(button);
        EXPECT_EQ(bool(watched.Result()), button == std::string("ConfirmDialog/GreenButton"));
    }
    EXPECT_EQ(CoinsHeld(), initialCoins + 7);
    EXPECT_EQ(CountShownAds(), 0U);
}

TEST_F(RewardedVideoTest, ARestartUnmutesTheGameAfterALostAd) {
    ScriptNextVideo({{"ends", false}}); // simulates that the network never reports the end of the video
    (void)WatchVideo();
    driver.Wait(platform::Seconds(1));
    EXPECT_TRUE(platform::Sound::Get().IsMuted());
    MainGame::Instance->Restart();
    RunUntilIdle();
    EXPECT_FALSE(platform::Sound::Get().IsMuted());
    ExpectGameIsReadyAgain();
}

/// Ad networks may report a reward late, twice, or for another ad. Each video must still be rewarded exactly once.
TEST_F(RewardedVideoTest, EachVideoIsRewardedOnce) {
    static platform::Promise<bool> isClosed;
    isClosed = {};
    Devices::Get().bridge.Serve("AdNetwork.Show",
                                [](json::object) -> platform::Task<platform::DeviceResult<json::value>> {
                                    co_await isClosed.Wait();
                                    co_return json::parse(R"({"finishes": false, "clicks": false})");
                                });
    const auto sendEvent = [](AdEvent::Kind kind, const std::string& unit) {
        Devices::Get().ads.events({kind, AdFormat::Rewarded, unit, {}, {}});
    };
    const auto watched = WatchVideo();
    driver.Wait(platform::Seconds(1));
    ASSERT_EQ(CountShownAds(), 1U);
    const std::string unit(Devices::Get().bridge.CallsOf("AdNetwork.Show")[0].at("unit").as_string());
    sendEvent(AdEvent::RewardEarned, "another");
    driver.Wait(platform::Seconds(.1));
    EXPECT_EQ(CoinsHeld(), initialCoins);
    for (int i = 0; i < 2; ++i) sendEvent(AdEvent::RewardEarned, unit);
    driver.Wait(platform::Seconds(.1));
    EXPECT_EQ(CoinsHeld(), initialCoins + 7) << "the reward is granted at once, in case the player closes the app";
    AdEvent revenueEvent{AdEvent::RevenuePaid, AdFormat::Rewarded, unit, {}, {}};
    revenueEvent.info.revenue = .02;
    for (int i = 0; i < 2; ++i) Devices::Get().ads.events(revenueEvent);
    EXPECT_EQ(GameState::Player->record.daily_rv_views(), 1) << "a repeated revenue report is ignored";
    isClosed.Resolve(true);
    RunUntilIdle();
    EXPECT_TRUE(watched.Result());

    const auto closedVideo = WatchVideo(); // this video is closed immediately, so it earns no reward
    driver.Wait(platform::Seconds(.2));
    sendEvent(AdEvent::Hidden, "another");
    RunUntilIdle();
    sendEvent(AdEvent::RewardEarned, unit); // this report arrives after the video was closed
    RunUntilIdle();
    EXPECT_FALSE(closedVideo.Result());
    EXPECT_EQ(CoinsHeld(), initialCoins + 7);
    ExpectGameIsReadyAgain();
}

} // namespace client
