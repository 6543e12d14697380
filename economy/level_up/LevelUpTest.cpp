#include "economy/level_up/LevelUpDialog.h"
#include "state/ISimulationManager.h"

#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "economy/level_up/LevelManager.h"
#include "game/GameTest.h"
#include "platform/core/Log.h"
#include "state/Levels.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::KnownETs::FeaturePlayerLevel;

class LevelUpTest : public RunningGameTest {
protected:
    static game::LevelState& SetUnseenLevel(int etid, int level, const std::vector<game::Grant>& grants) {
        game::LevelState& state = (*GameState::Player->record.mutable_level_state())[etid];
        state.set_level_index(level);
        state.set_xp_in_level(30);
        state.mutable_unseen_grants()->Assign(grants.begin(), grants.end());
        return state;
    }
};

TEST_F(LevelUpTest, RewardsAreGrantedWhenTheDialogCloses) {
    using namespace game::KnownETs;
    SetUnseenLevel(FeaturePlayerLevel, 3,
                   {Reward(game::ResourceGrant, ResourceGems, 2), Reward(game::ResourceGrant, KnownETs::Coins, 25)});
    const int before = CoinsHeld();
    const auto progress = [] {
        const auto levelProgress = game::GetLevelProgress(*GameState::Player, FeaturePlayerLevel, GameTime::Now());
        return std::pair(game::GetDisplayedLevelIndex(GameState::Player->record, FeaturePlayerLevel),
                         levelProgress.Goal - levelProgress.Points);
    };
    EXPECT_EQ(progress(), std::pair(0, 0)) << "the bar stays full until the new level is shown";
    EXPECT_TRUE(LevelUpDialog::CheckAndPopLevelUp());
    engine->Step();
    driver.Wait(platform::Seconds(2));
    driver.Tap("TapToOpenContainer");
    driver.Wait(platform::Seconds(1));
    EXPECT_EQ(Read("RewardItems[0]/amountText"), "x25");
    EXPECT_EQ(CoinsHeld(), before);
    driver.Tap("take");
    EXPECT_EQ(CoinsHeld(), before + 25);
    EXPECT_EQ(progress().first, 3);
    EXPECT_NE(progress().second, 0);
    EXPECT_FALSE(LevelUpDialog::CheckAndPopLevelUp());
    SetUnseenLevel(FeaturePlayerLevel, 5000, {Reward(game::ResourceGrant, ResourceGems, 2)}).set_seen_level_index(4999);
    EXPECT_EQ(progress(), std::pair(4999, 0)) << "a save from a version with more levels";
}

TEST_F(LevelUpTest, ClosingEarlyGrantsTheRewardsToo) {
    const platform::LogRecorder log;
    const int before = CoinsHeld();
    SetUnseenLevel(FeaturePlayerLevel, 1, {Reward(game::ResourceGrant, game::KnownETs::Coins, 5)});
    SetUnseenLevel(1, 2, {}) /* without rewards: stands in nobody's way */;
    const auto first = LevelUpDialog::Display(FeaturePlayerLevel), second = LevelUpDialog::Display(FeaturePlayerLevel);
    EXPECT_EQ(LevelUpDialog::HasUnseenLevelUp(*GameState::Player), FeaturePlayerLevel);
    driver.Wait(platform::Seconds(2));
    driver.Back();
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(driver.IsShown("LevelUpDialog")) << "the dialog must open only once";
    EXPECT_TRUE(first.IsReady() && first.Result() && second.IsReady());
    EXPECT_EQ(CoinsHeld(), before + 5);
    EXPECT_EQ(log.Count("command failed"), 0);

    const auto withoutRewards = LevelUpDialog::Display(1);
    EXPECT_TRUE(withoutRewards.IsReady() && !withoutRewards.Result());
}

TEST_F(LevelUpTest, EachOfSeveralLevelsIsReported) {
    static std::vector<int> reportedLevels;
    reportedLevels.clear();
    const game::TestHook celebration(game::FeatureHooks::CelebrateLevelUp,
                                     [](int level) { reportedLevels.push_back(level); });
    SetUnseenLevel(FeaturePlayerLevel, 3, {Reward(game::ResourceGrant, game::KnownETs::Coins, 5)});
    const int before = CoinsHeld();
    WrapErrors(LevelUpDialog::FindDue().at(0).claim());
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 5);
    EXPECT_EQ(reportedLevels, (std::vector{1, 2, 3}));

    SetUnseenLevel(FeaturePlayerLevel, 4, {Reward(game::ResourceGrant, game::KnownETs::Coins, 5)});
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LevelUpDialog")) << "the dialog opens automatically on the home screen";
    WrapErrors(LevelUpDialog::FindDue().at(0).claim());
    PressBack();
    EXPECT_TRUE(Enqueue(game::CreateDummyCommand()).Result().successful()) << "the game still executes commands";
}

TEST_F(LevelUpTest, RemoteConfigUpdateTriggersLevelUps) {
    game::LevelState& state = SetUnseenLevel(FeaturePlayerLevel, 0, {});
    state.set_xp_in_level(0);
    const auto levels = std::make_shared<LevelManager>();
    levels->Init();
    EXPECT_EQ(state.level_index(), 0);
    state.set_xp_in_level(game::GetNextLevelThreshold(*GameState::Player, FeaturePlayerLevel, GameTime::Now()));
    RaiseViewEvent(game::RemoteConfigUpdatedViewEvent());
    EXPECT_EQ(state.level_index(), 1);
    EXPECT_EQ(state.xp_in_level(), 0);
}

} // namespace client
