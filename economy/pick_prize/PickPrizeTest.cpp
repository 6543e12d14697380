#include "economy/pick_prize/PickPrizeManager.h"

#include "economy/pick_prize/PickPrizeEntry.h"
#include "game/GameTest.h"
#include "progression/seasons/SampleSeason.h"
#include "simulation/VideoReward.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"

namespace client {

using game::KnownETs::FeaturePickPrize;

class PickPrizeTest : public RunningGameTest {
protected:
    PickPrizeTest() {
        UnlockByTurns(44);
        game::MarkSeasonSeen(*GameState::Player);
        (*GameState::Player->record.mutable_flags())["has_seen_pick_prize_tutorial"] = 1;
    }
    static game::PickPrizeState State() { return PickPrizeManager::State(); }
    static game::PickPrizeState& SavedState() {
        return (*GameState::Player->record.mutable_pick_prize_states())[FeaturePickPrize];
    }
    /// Sets the player's game to this stage, with this number of coins won.
    static void SetStage(int stage, int coins, bool isLost = false) {
        game::PickPrizeState state = State();
        state.set_stage(stage);
        state.clear_rewards();
        if (coins) *state.add_rewards() = Reward(game::ResourceGrant, game::KnownETs::Coins, coins);
        state.set_lost(isLost);
        SavedState() = state;
    }
    static void Run(game::PlayerCommand command) { WrapErrors(Enqueue(std::move(command))); }
    void OpenGame() {
        HomeEntries::Get().OpenFeature(FeaturePickPrize, "test");
        RunUntilIdle();
    }
    static bool IsAtHome() { return ServiceLocator::UI->ActiveScene()->GetActiveScreenView()->Id() == "Home"; }
};

TEST_F(PickPrizeTest, APickCountsOnceAndOnlyInARunningGame) {
    Run(game::CreatePickPrizeCommand(FeaturePickPrize, 0));
    ASSERT_EQ(State().stage(), 1) << "the first stage is never lost";
    Run(game::CreatePickPrizeCommand(FeaturePickPrize, 0));
    EXPECT_EQ(State().rewards_size(), 1) << "a second tap must not count";
    const struct {
        const char* name;
        int stage;
        bool isLost, isOnCooldown;
    } cases[] = {{"lost", 2, true, false}, {"on cooldown", 2, false, true}, {"complete", 9, false, false}};
    for (const auto& c : cases) {
        SetStage(c.stage, 5, c.isLost);
        SavedState().set_cooldown(c.isOnCooldown);
        *SavedState().mutable_cooldown_timestamp() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
        Run(game::CreatePickPrizeCommand(FeaturePickPrize, c.stage));
        EXPECT_EQ(State().rewards_size(), 1) << c.name;
        EXPECT_EQ(State().stage(), c.stage) << c.name;
    }
}

TEST_F(PickPrizeTest, PrizesAreGrantedOnceAndNotAfterALoss) {
    for (const bool isLost : {false, true}) {
        GameState::Player->record.clear_pick_prize_states();
        SetStage(3, 7, isLost);
        const int before = CoinsHeld();
        for (int i = 0; i < 2; ++i) Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
        EXPECT_EQ(CoinsHeld(), before + (isLost ? 0 : 7));
        EXPECT_EQ(State().completed_count(), 1);
        EXPECT_TRUE(State().cooldown());
    }
}

TEST_F(PickPrizeTest, RetryIsPaidOnlyAfterALossAndPriceRises) {
    int expected = 2 + 4 + 8 + 8;
    GiveCoins(expected - CoinsHeld());
    SetStage(3, 7);
    Run(game::CreatePickPrizeRetryCommand(FeaturePickPrize, 5));
    EXPECT_EQ(CoinsHeld(), expected);
    for (const int price : {2, 4, 8, 8}) {
        SavedState().set_lost(true);
        WrapErrors(ServiceLocator::PickPrize->Retry());
        EXPECT_FALSE(State().lost());
        EXPECT_EQ(CoinsHeld(), expected -= price);
    }
    EXPECT_EQ(State().stage(), 3) << "the game continues at the same stage";
    EXPECT_EQ(State().rewards_size(), 1);
}

TEST_F(PickPrizeTest, CooldownEndsDespiteAWrongClock) {
    const auto cooldown = std::chrono::seconds(PickPrizeManager::Content()->cooldown());
    SetStage(1, 1);
    SavedState().set_retry_count(3);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    EXPECT_GT(game::ToTime(SavedState().cooldown_timestamp()), GameTime::Now() + cooldown - std::chrono::minutes(1));
    const struct {
        const char* name;
        std::chrono::seconds left;
        bool isOnCooldown;
    } cases[] = {{"the cooldown has just started", cooldown, true},
                 {"the cooldown has ended", std::chrono::seconds(0), false},
                 {"the clock was years ahead", 9999 * cooldown, false}};
    for (const auto& c : cases) {
        *SavedState().mutable_cooldown_timestamp() = game::ToTimestamp(GameTime::Now() + c.left);
        EXPECT_EQ(State().cooldown(), c.isOnCooldown) << c.name;
        EXPECT_EQ(State().id(), c.isOnCooldown ? 1 : 2) << c.name;
        EXPECT_EQ(State().completed_count(), int(c.isOnCooldown)) << "a new game resets the number of completed games";
        EXPECT_EQ(State().retry_count(), c.isOnCooldown ? 3 : 0);
        EXPECT_EQ(State().rewards_size(), int(c.isOnCooldown)) << "a new game starts without rewards";
    }
}

TEST_F(PickPrizeTest, TilesRotateAndSkipOwnedOnes) {
    const auto tiles = PickPrizeManager::Content()->tile_rewards().tile_etids();
    SetStage(1, 0);
    EXPECT_EQ(State().tile_etid(), tiles[0]);
    *SavedState().add_rewards() = Reward(game::CollectionTileGrant, tiles[0], 1);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    EXPECT_TRUE(GameState::Player->record.cosmetic_state().owned_tile_styles().contains(tiles[0]));
    EXPECT_EQ(State().tile_etid(), tiles[1]);
    ComeBackAfter(std::chrono::days(8));
    EXPECT_EQ(State().tile_etid(), tiles[1])
        << "the other tiles belong to the collection event, so they are not offered";
    ComeBackAfter(std::chrono::days(8));
    EXPECT_EQ(State().tile_etid(), tiles[2]) << "the offered tile changes every week";
    SavedState() = State();
    (*GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles())[tiles[2]] = true;
    EXPECT_NE(State().tile_etid(), tiles[2]) << "a tile that the player owns is not offered";
}

TEST_F(PickPrizeTest, GameCanBeInterruptedAndCollected) {
    // The first call shows no reminder, since the player may notice the new game without it.
    for (const bool isDue : {false, true}) {
        game::SetTimer(*GameState::Player, "PickPrizeReminderDialog_timer", 0);
        WrapErrors(RemindOfPickPrize());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("go"), isDue);
    }
    Tap("go");
    EXPECT_TRUE(driver.IsShown("PickPrizeLandingDialog"));
    CloseOpenDialogs();
    Tap("PickPrizeEntry");
    Tap("PickPrizeLandingDialog/play");
    Tap("cardItemTemplate[1]/back");
    EXPECT_EQ(State().stage(), 1);
    Tap("cardItemTemplate[1]/back");
    EXPECT_TRUE(State().stage() == 2 || State().lost()) << "the next cards are dealt";
    Start();
    SavedState().set_lost(false); // the second pick may have lost the game; undoes that, so that the game can continue
    OpenGame();
    EXPECT_FALSE(driver.IsShown("PickPrizeLandingDialog")) << "the game continues without its start dialog";
    SetStage(4, 9);
    Tap("collectButton");
    Tap("PickPrizeExitDialog/stay");
    const int before = CoinsHeld();
    Tap("collectButton");
    Tap("PickPrizeExitDialog/leave");
    EXPECT_EQ(CoinsHeld(), before + 9);
    Tap("take");
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, NeighbouringCardsPulseInOppositePhase) {
    SetStage(1, 5);
    OpenGame();
    const auto scale = [this](int card) {
        return driver.Find(fmt::format("cardItemTemplate[{}]/sides", card))->Scale().x;
    };
    for (int frame = 0; frame < 100 && std::abs(scale(0) - 1) < .02f; ++frame) engine->Step();
    EXPECT_GT(std::abs(scale(0) - 1), .02f);
    EXPECT_FLOAT_EQ(scale(3), scale(0));
    for (const int neighbour : {1, 2}) EXPECT_NEAR(scale(neighbour) - 1, 1 - scale(0), .001);
}

TEST_F(PickPrizeTest, LastStageGrantsPrizesOrOffersARetry) {
    std::set<bool> outcomes;
    for (int game = 0; game < 50 && outcomes.size() < 2; ++game) {
        GameState::Player->record.clear_pick_prize_states();
        SetStage(PickPrizeManager::Content()->stages_size() - 1, 9);
        OpenGame();
        const int before = CoinsHeld();
        Tap("cardItemTemplate[0]/back");
        const bool isLost = State().lost();
        outcomes.insert(isLost);
        EXPECT_EQ(driver.IsShown("PickPrizeLoseDialog"), isLost);
        EXPECT_EQ(CoinsHeld() >= before + 9, !isLost);
        if (isLost) EXPECT_EQ(State().rewards_size(), 1) << "the rewards are kept for a retry";
        CloseOpenDialogs();
        EXPECT_TRUE(IsAtHome());
    }
    EXPECT_EQ(outcomes.size(), 2u);
    EXPECT_FALSE(GameState::Player->record.cosmetic_state().owned_tile_styles().empty())
        << "the last card gives the tile";
}

TEST_F(PickPrizeTest, PrizesAreGrantedOnReturnAfterTheLastStage) {
    SetStage(PickPrizeManager::Content()->stages_size(), 9);
    const int before = CoinsHeld();
    OpenGame();
    EXPECT_EQ(CoinsHeld(), before + 9);
    Tap("take");
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, LostGameStillOffersARetryLater) {
    SetStage(4, 9, true);
    GiveCoins(10);
    OpenGame();
    EXPECT_EQ(Read("PickPrizeLoseDialog/coinCostText"), "2");
    Tap("PickPrizeLoseDialog/continue");
    EXPECT_FALSE(State().lost());
    EXPECT_TRUE(driver.IsShown("PickPrizeView"));
    SetStage(4, 9, true);
    PressBack(); // opens the exit dialog
    Tap("PickPrizeExitDialog/leave");
    EXPECT_TRUE(State().cooldown());
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, VideoEndsOnlyTheFirstCooldownAndCoinsAny) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    SetStage(1, 3);
    SavedState().set_retry_count(3);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    GiveCoins(8 - CoinsHeld());
    OpenGame();
    for (const bool isWatched : {false, true}) {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                    isWatched ? &GiveVideoReward : &GiveNoVideo);
        Tap("watch");
        EXPECT_EQ(State().cooldown(), !isWatched);
        EXPECT_EQ(CoinsHeld(), 8);
    }
    EXPECT_TRUE(State().rewards().empty()) << "the rewards were paid out";
    EXPECT_EQ(PickPrizeManager::RetryCoinCost(), 2) << "a new game resets the price of a retry";
    SetStage(1, 0);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    PressBack();
    OpenGame();
    EXPECT_FALSE(driver.IsShown("watch"));
    EXPECT_EQ(Read("playAgainCoinCostLabel"), "8");
    Tap("again");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_FALSE(State().cooldown());
    EXPECT_FALSE(driver.IsShown("PickPrizeLandingDialog"));
}

} // namespace client
