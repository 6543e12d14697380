#include "ui/dialogs/KeepStreakDialog.h"
#include "game/GameTest.h"
#include "simulation/VideoReward.h"
#include "state/Resources.h"
#include "state/TestHook.h"

namespace client {

using game::FeatureHooks;

class KeepStreakDialogTest : public RunningGameTest {
protected:
    platform::Task<StreakAnswer> Offer() {
        auto answer = KeepStreakDialog::Display(
            {.streak = 3, .coins = 25, .allowsVideo = true, .reason = "test", .keep = [](int coins) {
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
    GiveCoins(-CoinsHeld());
    const auto answer = Offer();
    Tap("keep");
    EXPECT_FALSE(answer.IsReady());
    Tap("keep");
    ASSERT_TRUE(answer.IsReady());
    EXPECT_EQ(answer.Result(), StreakAnswer::PaidCoins);
    EXPECT_EQ(CoinsHeld(), 75);
}

TEST_F(KeepStreakDialogTest, AVideoTakesThePlaceOfTheCoinsWhileThereIsOne) {
    static bool isThereOne;
    isThereOne = true;
    const game::TestHook ready(FeatureHooks::IsRewardedVideoAvailable, [] { return isThereOne; });
    const int before = CoinsHeld();
    {
        const game::TestHook none(FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        const auto answer = Offer();
        isThereOne = false;
        Tap("watch"); // it never comes
        EXPECT_FALSE(answer.IsReady());
        EXPECT_TRUE(driver.IsShown("keep"));
        Tap("decline");
        EXPECT_EQ(answer.Result(), StreakAnswer::Declined);
    }
    isThereOne = true;
    const game::TestHook videos(FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    const auto answer = Offer();
    Tap("watch");
    EXPECT_EQ(answer.Result(), StreakAnswer::WatchedVideo);
    EXPECT_EQ(CoinsHeld(), before);
}

} // namespace client
