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
    static game::PickPrizeState& Saved() {
        return (*GameState::Player->record.mutable_pick_prize_states())[FeaturePickPrize];
    }
    /// Sets the player's game to this stage, with this number of coins won.
    static void Stand(int stage, int coins, bool isLost = false) {
        game::PickPrizeState state = State();
        state.set_stage(stage);
        state.clear_rewards();
        if (coins) *state.add_rewards() = Reward(game::ResourceGrant, game::KnownETs::Coins, coins);
        state.set_lost(isLost);
        Saved() = state;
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
        Stand(c.stage, 5, c.isLost);
        Saved().set_cooldown(c.isOnCooldown);
        *Saved().mutable_cooldown_timestamp() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
        Run(game::CreatePickPrizeCommand(FeaturePickPrize, c.stage));
        EXPECT_EQ(State().rewards_size(), 1) << c.name;
        EXPECT_EQ(State().stage(), c.stage) << c.name;
    }
}

TEST_F(PickPrizeTest, WhoLeavesTwiceIsPaidOnceAndWhoHasLostIsNot) {
    for (const bool isLost : {false, true}) {
        GameState::Player->record.clear_pick_prize_states();
        Stand(3, 7, isLost);
        const int before = CoinsHeld();
        for (int i = 0; i < 2; ++i) Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
        EXPECT_EQ(CoinsHeld(), before + (isLost ? 0 : 7));
        EXPECT_EQ(State().completed_count(), 1);
        EXPECT_TRUE(State().cooldown());
    }
}

TEST_F(PickPrizeTest, PaysForAnotherTryOnlyAfterALossAndMoreEachTime) {
    int expected = 2 + 4 + 8 + 8;
    GiveCoins(expected - CoinsHeld());
    Stand(3, 7);
    Run(game::CreatePickPrizeRetryCommand(FeaturePickPrize, 5));
    EXPECT_EQ(CoinsHeld(), expected);
    for (const int price : {2, 4, 8, 8}) {
        Saved().set_lost(true);
        WrapErrors(ServiceLocator::PickPrize->Retry());
        EXPECT_FALSE(State().lost());
        EXPECT_EQ(CoinsHeld(), expected -= price);
    }
    EXPECT_EQ(State().stage(), 3) << "the game continues at the same stage";
    EXPECT_EQ(State().rewards_size(), 1);
}

TEST_F(PickPrizeTest, RestsForItsTimeWhateverTheClockDid) {
    const auto cooldown = std::chrono::seconds(PickPrizeManager::Content()->cooldown());
    Stand(1, 1);
    Saved().set_retry_count(3);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    EXPECT_GT(game::ToTime(Saved().cooldown_timestamp()), GameTime::Now() + cooldown - std::chrono::minutes(1));
    const struct {
        const char* name;
        std::chrono::seconds left;
        bool isOnCooldown;
    } cases[] = {{"the cooldown has just started", cooldown, true},
                 {"the cooldown has ended", std::chrono::seconds(0), false},
                 {"the clock was years ahead", 9999 * cooldown, false}};
    for (const auto& c : cases) {
        *Saved().mutable_cooldown_timestamp() = game::ToTimestamp(GameTime::Now() + c.left);
        EXPECT_EQ(State().cooldown(), c.isOnCooldown) << c.name;
        EXPECT_EQ(State().id(), c.isOnCooldown ? 1 : 2) << c.name;
        EXPECT_EQ(State().completed_count(), int(c.isOnCooldown)) << "a new game resets the number of completed games";
        EXPECT_EQ(State().retry_count(), c.isOnCooldown ? 3 : 0);
        EXPECT_EQ(State().rewards_size(), int(c.isOnCooldown)) << "a new game starts without rewards";
    }
}

TEST_F(PickPrizeTest, OffersOneTileAfterTheOtherAndNoneThatHeHas) {
    const auto tiles = PickPrizeManager::Content()->tile_rewards().tile_etids();
    Stand(1, 0);
    EXPECT_EQ(State().tile_etid(), tiles[0]);
    *Saved().add_rewards() = Reward(game::CollectionTileGrant, tiles[0], 1);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    EXPECT_TRUE(GameState::Player->record.cosmetic_state().owned_tile_styles().contains(tiles[0]));
    EXPECT_EQ(State().tile_etid(), tiles[1]);
    ComeBackAfter(std::chrono::days(8));
    EXPECT_EQ(State().tile_etid(), tiles[1])
        << "the other tiles belong to the collection event, so they are not offered";
    ComeBackAfter(std::chrono::days(8));
    EXPECT_EQ(State().tile_etid(), tiles[2]) << "the offered tile changes every week";
    Saved() = State();
    (*GameState::Player->record.mutable_cosmetic_state()->mutable_owned_tile_styles())[tiles[2]] = true;
    EXPECT_NE(State().tile_etid(), tiles[2]) << "a tile that the player owns is not offered";
}

TEST_F(PickPrizeTest, AGameIsPlayedLeftInTheMiddleAndTaken) {
    // The first visit shows no reminder, since the player may find a new game alone.
    for (const bool isDue : {false, true}) {
        game::SetTimer(*GameState::Player, "PickPrizeReminderDialog_timer", 0);
        WrapErrors(RemindOfPickPrize());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("go"), isDue);
    }
    Tap("go");
    EXPECT_TRUE(driver.IsShown("PickPrizeLandingDialog"));
    TurnDownAll();
    Tap("PickPrizeEntry");
    Tap("PickPrizeLandingDialog/play");
    Tap("cardItemTemplate[1]/back");
    EXPECT_EQ(State().stage(), 1);
    Tap("cardItemTemplate[1]/back");
    EXPECT_TRUE(State().stage() == 2 || State().lost()) << "the next cards are dealt";
    Start();
    Saved().set_lost(false); // makes sure that the second pick did not lose the game
    OpenGame();
    EXPECT_FALSE(driver.IsShown("PickPrizeLandingDialog")) << "the game continues without its start dialog";
    Stand(4, 9);
    Tap("collectButton");
    Tap("PickPrizeExitDialog/stay");
    const int before = CoinsHeld();
    Tap("collectButton");
    Tap("PickPrizeExitDialog/leave");
    EXPECT_EQ(CoinsHeld(), before + 9);
    Tap("take");
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, TheCardsBreatheInTurns) {
    Stand(1, 5);
    OpenGame();
    const auto size = [this](int card) {
        return driver.Find(fmt::format("cardItemTemplate[{}]/sides", card))->Scale().x;
    };
    for (int frame = 0; frame < 100 && std::abs(size(0) - 1) < .02f; ++frame) engine->Step();
    EXPECT_GT(std::abs(size(0) - 1), .02f);
    EXPECT_FLOAT_EQ(size(3), size(0));
    for (const int neighbour : {1, 2}) EXPECT_NEAR(size(neighbour) - 1, 1 - size(0), .001);
}

TEST_F(PickPrizeTest, TheLastCardPaysOrAsksWhetherHeGoesOn) {
    std::set<bool> seen;
    for (int game = 0; game < 50 && seen.size() < 2; ++game) {
        GameState::Player->record.clear_pick_prize_states();
        Stand(PickPrizeManager::Content()->stages_size() - 1, 9);
        OpenGame();
        const int before = CoinsHeld();
        Tap("cardItemTemplate[0]/back");
        const bool isLost = State().lost();
        seen.insert(isLost);
        EXPECT_EQ(driver.IsShown("PickPrizeLoseDialog"), isLost);
        EXPECT_EQ(CoinsHeld() >= before + 9, !isLost);
        if (isLost) EXPECT_EQ(State().rewards_size(), 1) << "the rewards are kept for a retry";
        TurnDownAll();
        EXPECT_TRUE(IsAtHome());
    }
    EXPECT_EQ(seen.size(), 2u);
    EXPECT_FALSE(GameState::Player->record.cosmetic_state().owned_tile_styles().empty())
        << "the last card gives the tile";
}

TEST_F(PickPrizeTest, WhoClosedTheGameAfterTheLastCardIsPaidWhenHeComesBack) {
    Stand(PickPrizeManager::Content()->stages_size(), 9);
    const int before = CoinsHeld();
    OpenGame();
    EXPECT_EQ(CoinsHeld(), before + 9);
    Tap("take");
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, ALostGameWaitsForItsAnswer) {
    Stand(4, 9, true);
    GiveCoins(10);
    OpenGame();
    EXPECT_EQ(Read("PickPrizeLoseDialog/coinCostText"), "2");
    Tap("PickPrizeLoseDialog/continue");
    EXPECT_FALSE(State().lost());
    EXPECT_TRUE(driver.IsShown("PickPrizeView"));
    Stand(4, 9, true);
    PressBack(); // opens the exit dialog
    Tap("PickPrizeExitDialog/leave");
    EXPECT_TRUE(State().cooldown());
    EXPECT_TRUE(IsAtHome());
}

TEST_F(PickPrizeTest, AVideoEndsTheFirstRestAndCoinsEachOne) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    Stand(1, 3);
    Saved().set_retry_count(3);
    Run(game::CreatePickPrizeExitCommand(FeaturePickPrize));
    GiveCoins(8 - CoinsHeld());
    OpenGame();
    for (const bool isSeen : {false, true}) {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, isSeen ? &GiveVideoReward : &GiveNoVideo);
        Tap("watch");
        EXPECT_EQ(State().cooldown(), !isSeen);
        EXPECT_EQ(CoinsHeld(), 8);
    }
    EXPECT_TRUE(State().rewards().empty()) << "the rewards were paid out";
    EXPECT_EQ(PickPrizeManager::RetryCoinCost(), 2) << "a new game resets the price of a retry";
    Stand(1, 0);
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
