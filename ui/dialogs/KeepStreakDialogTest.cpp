#include "ui/dialogs/KeepStreakDialog.h"
#include "game/GameTest.h"
#include "platform/input/Input.h"
#include "simulation/VideoReward.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/TestHook.h"

namespace client {

using game::FeatureHooks;

class KeepStreakDialogTest : public RunningGameTest {
protected:
    platform::Task<StreakAnswer> Offer() {
        auto answer = KeepStreakDialog::Display(
            {.streak = 3, .coins = 25, .allowsVideo = true, .reason = "test", .createKeepCommands = [](int coins) {
                 return std::vector{game::CreateGrantResourceCommand(game::KnownETs::Coins, -coins, "test")};
             }});
        driver.Wait(platform::Seconds(.5));
        return answer;
    }
    void Tap(const char* button) {
        driver.Tap(button);
        driver.Wait(platform::Seconds(.5));
    }
};

TEST_F(KeepStreakDialogTest, StaysOpenUntilItIsPaid) {
    const game::TestHook videos(FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    const game::TestHook shop(FeatureHooks::OpenShop, [](game::ShoppingContext) -> FeatureHooks::Shopping {
        GiveCoins(100);
        co_return game::ShopPurchaseResult();
    });
    WrapErrors(Enqueue(game::CreateGrantResourceCommand(game::KnownETs::Coins, -CoinsHeld(), "test")));
    EXPECT_TRUE(platform::Input::Get().IsIgnoringTaps()) << "taps must be ignored right after a payment";
    const auto answer = Offer();
    Tap("keep");
    EXPECT_FALSE(answer.IsReady());
    Tap("keep");
    ASSERT_TRUE(answer.IsReady());
    EXPECT_EQ(answer.Result(), StreakAnswer::PaidCoins);
    EXPECT_EQ(CoinsHeld(), 75);
}

TEST_F(KeepStreakDialogTest, OffersVideoInsteadOfCoinsIfAvailable) {
    static bool isVideoAvailable;
    isVideoAvailable = true;
    const game::TestHook ready(FeatureHooks::IsRewardedVideoAvailable, [] { return isVideoAvailable; });
    const int coinsBefore = CoinsHeld();
    {
        const game::TestHook none(FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        const auto answer = Offer();
        isVideoAvailable = false;
        Tap("watch"); // the video never starts
        EXPECT_FALSE(answer.IsReady());
        EXPECT_TRUE(driver.IsShown("keep"));
        Tap("decline");
        EXPECT_EQ(answer.Result(), StreakAnswer::Declined);
    }
    isVideoAvailable = true;
    const game::TestHook videos(FeatureHooks::WatchRewardedVideo,
                                [](game::RewardedVideoOffer offer) -> platform::Task<game::WatchedVideo> {
                                    co_await platform::Wait(std::chrono::seconds(3));
                                    co_return co_await GiveVideoReward(std::move(offer));
                                });
    const auto answer = Offer();
    Tap("watch");
    Tap("decline");
    EXPECT_FALSE(answer.IsReady()) << "the player must not lose the reward by declining during the video";
    driver.Wait(platform::Seconds(3));
    EXPECT_EQ(answer.Result(), StreakAnswer::WatchedVideo);
    EXPECT_EQ(CoinsHeld(), coinsBefore);
    const auto dismissedOffer = Offer();
    PressBack();
    EXPECT_EQ(dismissedOffer.Result(), StreakAnswer::Closed) << "closing the dialog is not the same as declining";
}

} // namespace client
