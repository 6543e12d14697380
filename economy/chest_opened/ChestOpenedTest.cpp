#include "economy/chest_opened/ChestOpenedDialog.h"

#include "content/KnownETs.h"
#include "game/GameTest.h"

namespace client {

using namespace game::KnownETs;

class ChestOpenedTest : public RunningGameTest {
protected:
    static std::vector<std::string> Amounts(std::string_view row) {
        std::vector<std::string> amounts;
        const auto* dialog = ServiceLocator::UI->FindDialog<ChestOpenedDialog>();
        for (const auto* item : dialog->node->Find(row)->GetAllBelow<ChestOpenedRewardItem>())
            amounts.push_back(item->node->Find("amountText")->Get<platform::Text>()->GetText());
        return amounts;
    }
    using Texts = std::vector<std::string>;
};

TEST_F(ChestOpenedTest, RewardsFlyIntoTheirRows) {
    const auto closed = ChestOpenedDialog::Display(
        {Reward(game::ResourceGrant, ResourceGems, 5), Reward(game::CounterGrant, 0, 1),
         Reward(game::ResourceGrant, Coins, 1500), Reward(game::ExpiringResourceGrant, PowerUpHint, 2, 5400),
         Reward(game::ResourceGrant, Coins, 50)});
    engine->Step();
    EXPECT_EQ(Amounts("rewardItemContainer"), (Texts{"x1,500", "x5"}));
    EXPECT_EQ(Amounts("rewardItemContainer2"), (Texts{"x2", "x50"}));
    driver.Wait(platform::Seconds(4));
    EXPECT_FALSE(closed.IsReady());
    driver.Tap("take");
    EXPECT_TRUE(closed.IsReady() && closed.Result());
}

TEST_F(ChestOpenedTest, EveryLookOpensAndCloses) {
    const ChestOpenedDialog::Grants many(13, Reward(game::DiscountedResourceGrant, PowerUpSwap, 25, 3600));
    const auto close = [&](const platform::Task<bool>& closed) {
        driver.Wait(platform::Seconds(2));
        ServiceLocator::UI->OnEscapePressed();
        engine->Step();
        EXPECT_TRUE(closed.IsReady() && closed.Result());
    };
    close(ChestOpenedDialog::DisplayAsOverlay(many, false, "Thank you"));
    close(ChestOpenedDialog::DisplayAsOverlay({Reward(game::ResourceGrant, Coins, 5)}, false, "",
                                              Reward(game::LeagueBoosterGrant, 0, 1, 7200)));
    close(ChestOpenedDialog::DisplayAsTravelWorldChest({Reward(game::ResourceGrant, Coins, 5)}));
    close(ChestOpenedDialog::DisplayAsWordlyReward({many.begin(), many.begin() + 6}, "slate"));

    int watchAgainClicks = 0;
    const auto closed =
        ChestOpenedDialog::DisplayWithWatchAgain({Reward(game::ResourceGrant, Coins, 5)}, [&] { ++watchAgainClicks; });
    driver.Wait(platform::Seconds(3));
    driver.Tap("again");
    EXPECT_EQ(watchAgainClicks, 1);
    EXPECT_TRUE(closed.IsReady());
}

} // namespace client
