#include "ads/videos/Interstitial.h"
#include "ads/videos/RewardedVideo.h"
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "platform/devices/AdNetwork.h"
#include "platform/sound/Sound.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {
namespace {

namespace json = platform::json;
using platform::AdEvent;
using platform::Devices;

/// Simulates a player who watches ads. Checks that the player gets exactly the rewards that the ad network has
/// reported.
class AdsSimulation : public GameTest {
public:
    std::string Play(int seed, int ads) {
        constexpr int adsBetweenKills = 50;
        Random random(seed);
        StartGameAndCountRewards();
        int kills = 0;
        for (int i = 0; i < ads && !HasFailure(); ++i) {
            SCOPED_TRACE(fmt::format("ad {}", i));
            if (i % adsBetweenKills == adsBetweenKills - 1) {
                WatchVideos(random);
                for (int frame = random.Next(40); frame > 0; --frame) engine->Step();
                KillAndRestart();
                ++kills;
            }
            random.Next(4) ? WatchVideos(random) : WrapErrors(ShowInterstitialAd("trial", "trial"));
            WaitForAdToFinish();
            EXPECT_EQ(CoinsHeld(), expectedCoins);
            EXPECT_FALSE(LoadingScreen::IsShowing());
            EXPECT_FALSE(GameState::IsBeginningAd);
            EXPECT_FALSE(platform::Sound::Get().IsMuted());
        }
        return fmt::format("{} ads, {} kills, {} coins", ads, kills, expectedCoins);
    }

private:
    void TestBody() override {}

    void StartGameAndCountRewards() {
        Start();
        if (!expectedCoins) expectedCoins = CoinsHeld();
        Devices::Get().ads.events.Add(*listener, [this](const AdEvent& event) { CountReward(event); });
    }
    /// Waits until the last reward is saved. Then restarts the game without saving, as if it had been killed.
    void KillAndRestart() {
        while (!ServiceLocator::SimulationManager->WhenSaved().IsReady()) engine->Step();
        Devices::Get().ads.events.Remove(*listener);
        ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
        StartGameAndCountRewards();
        EXPECT_EQ(CoinsHeld(), expectedCoins) << "after the game was killed";
    }
    void WatchVideos(Random& random) {
        Devices::Get().bridge.Script("AdNetwork.Show", CreateRandomNetworkResponse(random));
        for (int taps = 1 + random.Next(2); taps > 0; --taps)
            WrapErrors(WatchRewardedVideo({.Reason = "trial",
                                           .Placement = "trial",
                                           .Reward = {game::CreateRewardGrantsCommand(
                                               {Reward(game::ResourceGrant, game::KnownETs::Coins, coinsPerVideo)},
                                               game::GrantContextType::Admin)}}));
    }
    platform::DeviceBridge::ScriptedAnswer CreateRandomNetworkResponse(Random& random) {
        if (random.Next(10) == 0) return {.error = platform::DeviceError{5, "no picture"}, .times = 1};
        return {.answer = {{"finishes", random.Next(5) > 0},
                           {"ends", random.Next(20) > 0},
                           {"rewards", 1 + random.Next(2)},
                           {"rewardLate", random.Next(4) ? 0. : random.NextDouble() * 2}},
                .delay = std::chrono::milliseconds(random.Next(400)),
                .times = 1};
    }
    /// Counts the coins that the player must receive. If the network reports the reward of a video several times, only
    /// the first report counts.
    void CountReward(const AdEvent& event) {
        if (event.kind == AdEvent::RewardEarned && rewardedShowings.insert(event.showingId).second)
            expectedCoins += coinsPerVideo;
    }
    void WaitForAdToFinish() {
        for (int i = 0; i < 400 && GameState::IsBeginningAd; ++i) driver.Wait(platform::Seconds(1));
        driver.Wait(platform::Seconds(3));
        while (ServiceLocator::UI->IsDialogOpen()) PressBack();
    }

    static constexpr int coinsPerVideo = 3;
    struct Listener : platform::Object {};
    const std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    std::set<int> rewardedShowings;
    int expectedCoins = 0;
};

const Trial manyAds("many_ads", 60, 10'000, [](int seed, int ads) { return AdsSimulation().Play(seed, ads); });

} // namespace
} // namespace client
