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

/// Shows videos and interstitials in random order, with an unreliable ad network, double taps and occasional kills of
/// the game. The player's coins must match the rewards that the network reported.
class ManyAds : public GameTest {
public:
    std::string Play(int seed, int ads) {
        constexpr int adsBetweenKills = 50;
        Random dice(seed);
        Begin();
        int kills = 0;
        for (int i = 0; i < ads && !HasFailure(); ++i) {
            SCOPED_TRACE(fmt::format("ad {}", i));
            if (i % adsBetweenKills == adsBetweenKills - 1) {
                Watch(dice);
                for (int frame = dice.Next(40); frame > 0; --frame) engine->Step();
                Kill();
                ++kills;
            }
            dice.Next(4) ? Watch(dice) : WrapErrors(ShowInterstitialAd("trial", "trial"));
            Finish();
            EXPECT_EQ(CoinsHeld(), expected);
            EXPECT_FALSE(LoadingScreen::IsShowing());
            EXPECT_FALSE(GameState::IsBeginningAd);
            EXPECT_FALSE(platform::Sound::Get().IsMuted());
        }
        return fmt::format("{} ads, {} kills, {} coins", ads, kills, expected);
    }

private:
    void TestBody() override {}

    void Begin() {
        Start();
        if (!expected) expected = CoinsHeld();
        Devices::Get().ads.events.Add(*listener, [this](const AdEvent& event) { Count(event); });
    }
    /// Simulates a kill: restarts the game without saving. Waits first until the last reward is saved.
    void Kill() {
        while (!ServiceLocator::SimulationManager->WhenSaved().IsReady()) engine->Step();
        Devices::Get().ads.events.Remove(*listener);
        ServiceLocator::SimulationManager->SetPersistenceEnabled(false);
        Begin();
        EXPECT_EQ(CoinsHeld(), expected) << "after the game was killed";
    }
    void Watch(Random& dice) {
        Devices::Get().bridge.Script("AdNetwork.Show", Behaviour(dice));
        for (int taps = 1 + dice.Next(2); taps > 0; --taps)
            WrapErrors(WatchRewardedVideo(
                {.Reason = "trial",
                 .Placement = "trial",
                 .Reward = {game::CreateRewardGrantsCommand({Reward(game::ResourceGrant, game::KnownETs::Coins, gift)},
                                                            game::GrantContextType::Admin)}}));
    }
    platform::DeviceBridge::Scripted Behaviour(Random& dice) {
        if (dice.Next(10) == 0) return {.error = platform::DeviceError{5, "no picture"}, .times = 1};
        return {.answer = {{"finishes", dice.Next(5) > 0},
                           {"ends", dice.Next(20) > 0},
                           {"rewards", 1 + dice.Next(2)},
                           {"rewardLate", dice.Next(4) ? 0. : dice.NextDouble() * 2}},
                .delay = std::chrono::milliseconds(dice.Next(400)),
                .times = 1};
    }
    /// Counts the coins that the player must receive. If the network reports the reward of a video several times, only
    /// the first report counts.
    void Count(const AdEvent& event) {
        if (event.kind == AdEvent::RewardEarned && paid.insert(event.view).second) expected += gift;
    }
    void Finish() {
        for (int i = 0; i < 400 && GameState::IsBeginningAd; ++i) driver.Wait(platform::Seconds(1));
        driver.Wait(platform::Seconds(3));
        while (ServiceLocator::UI->IsDialogOpen()) PressBack();
    }

    static constexpr int gift = 3;
    struct Listener : platform::Object {};
    const std::shared_ptr<Listener> listener = std::make_shared<Listener>();
    std::set<int> paid;
    int expected = 0;
};

const Trial manyAds("many_ads", 60, 10'000, [](int seed, int ads) { return ManyAds().Play(seed, ads); });

} // namespace
} // namespace client
