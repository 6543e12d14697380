#include "progression/tasks/Tasks.h"

#include "game/GameTest.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

class TasksTest : public RunningGameTest {
protected:
    TasksTest() {
        UnlockByTurns(70);
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureDecoration, "test");
        RunUntilIdle();
    }
    static const game::LivePlayer& Player() { return *GameState::Player; }
    static std::vector<game::TaskIds> Chains() {
        const int world = game::GetCurrentWorld(Player())->task_world_etid();
        return game::GetTaskChains(Player(),
                                   game::FindComponent<game::TaskWorldComponent>(Player(), world)->task_group_id());
    }
    void Complete(int task) {
        WrapErrors(Enqueue(game::CreateCompleteTaskCommand(task)));
        RunUntilIdle();
    }
};

TEST_F(TasksTest, ATaskIsPaidOnceAndUnlocksTheNext) {
    GiveCoins(100 - CoinsHeld());
    EXPECT_EQ(Read("DecorationScene/costLabel"), "10");
    driver.Tap("DecorationScene/restore");
    driver.Tap("DecorationScene/restore"); // simulates a double tap
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 90);
    ASSERT_EQ(Player().record.completed_tasks_size(), 1);
    const int completedTask = *Player().record.completed_tasks().begin();
    const auto chain = game::GetTaskChain(Player(), completedTask);
    ASSERT_EQ(chain.size(), 4u);
    EXPECT_EQ(chain[0], completedTask);
    EXPECT_TRUE(game::IsTaskActive(Player(), chain[1]));
    EXPECT_FALSE(game::IsTaskActive(Player(), chain[2]));
    Complete(completedTask);
    EXPECT_EQ(CoinsHeld(), 90);
    EXPECT_EQ(Player().record.completed_tasks_size(), 1);
    Tap("DecorationScene/restore");
    EXPECT_TRUE(game::IsTaskComplete(Player().record, chain[1])) << "the same button completes the next task";
}

TEST_F(TasksTest, TheMarkInThePictureAsksBeforeItTakesCoins) {
    GiveCoins(10 - CoinsHeld());
    for (const bool isConfirmed : {false, true}) {
        Tap("DecorationScene/canCompleteIndicator");
        EXPECT_EQ(Read("ConfirmSpendDialog/CurrencyLabel"), "10");
        EXPECT_EQ(CoinsHeld(), 10);
        Tap(isConfirmed ? "ConfirmSpendDialog/YellowButton" : "ConfirmSpendDialog/PaleButton");
        EXPECT_EQ(Player().record.completed_tasks_size(), isConfirmed);
    }
    EXPECT_EQ(CoinsHeld(), 0);
}

TEST_F(TasksTest, TooFewCoinsOpenTheShop) {
    GiveCoins(-CoinsHeld());
    Tap("DecorationScene/restore");
    EXPECT_TRUE(driver.IsShown("ShopDialog"));
    EXPECT_EQ(Player().record.completed_tasks_size(), 0);
}

TEST_F(TasksTest, ACompleteWorldPaysOnceEvenAfterLeaving) {
    GiveCoins(1000 - CoinsHeld());
    const int firstWorld = game::GetCurrentWorld(Player())->task_world_etid();
    for (const auto& chain : Chains())
        for (const int task : chain) Complete(task);
    EXPECT_EQ(CoinsHeld(), 700);
    PressBack(); // leaves the scene before the celebration, as if the game had ended
    for (int i = 0; i < 2; ++i) {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureDecoration, "test");
        RunUntilIdle();
        if (i == 0) PressBack(); // closes the dialog that shows the reward
        EXPECT_TRUE(driver.IsShown("DecorationScene/restore")) << "the next world is open";
        EXPECT_TRUE(driver.IsShown("placeholder_1/Image")) << "the next world still has its placeholders";
        PressBack();
    }
    EXPECT_EQ(CoinsHeld(), 725);
    const int secondWorld = game::GetCurrentWorld(Player())->task_world_etid(), lastTask = Chains().back().back();
    EXPECT_NE(secondWorld, firstWorld);
    WrapErrors(Enqueue(game::CreateDecorationWorldCompletedCommand(firstWorld)));
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 725);
    GiveCoins(1000);
    for (const auto& chain : Chains())
        for (const int task : chain)
            if (task != lastTask) Complete(task);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureDecoration, "test");
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("placeholder_1/Image")) << "the placeholder of a completed task is removed";
    const int coinsAfterPurchase =
        CoinsHeld() - game::FindComponent<game::TaskComponent>(Player(), lastTask)->required_items(0).amount();
    Tap("DecorationScene/restore");
    EXPECT_TRUE(game::IsWorldComplete(Player().record, secondWorld)) << "the last task completes the world";
    EXPECT_EQ(CoinsHeld(), coinsAfterPurchase + 25) << "the last world also pays a reward";
    EXPECT_TRUE(game::GetCurrentWorld(Player())) << "the last world can still be viewed";
    CloseOpenDialogs();
    Tap("DecorationScene/gallery");
    EXPECT_TRUE(driver.IsShown("DecorationGalleryDialog"));
    EXPECT_FALSE(driver.IsShown("DecorationGalleryDialog/restore")) << "nothing is left to restore";
}

} // namespace client
