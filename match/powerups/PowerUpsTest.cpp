#include "match/powerups/PowerUps.h"

#include "game/GameTest.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/MatchPowerUpBar.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RandomManager.h"
#include "state/TestHook.h"
#include "state/Tuning.h"

namespace client {

using namespace std::chrono_literals;
using game::KnownETs::PowerUpHint;
using game::KnownETs::PowerUpSwap;

/// A puzzle in which power-ups cost twice the normal price in coins.
struct Puzzle : PowerUpOwner {
    std::vector<int> PowerUps() const override { return {PowerUpHint, PowerUpSwap}; }
    bool AcceptsInput() const override { return acceptsInput; }
    void UsePowerUp(int etid, bool isFree) override {
        log += fmt::format("{}{} ", GetPowerUp(etid).Event, isFree ? " for nothing" : "");
    }
    bool CanUsePowerUp(int etid) const override { return etid != unusable; }
    void ExplainUnusable(int etid) override { log += "no " + GetPowerUp(etid).Event + " "; }
    int PowerUpPrice(int, int coins) const override { return 2 * coins; }
    bool IsPowerUpActive(int etid) const override { return etid == active; }
    std::optional<MatchProgress> CurrentMatch() const override { return match; }

    bool acceptsInput = true;
    int unusable = 0, active = 0;
    std::optional<MatchProgress> match = MatchProgress();
    std::string log;
};

class PowerUpsTest : public RunningGameTest {
protected:
    static int Held(int etid) { return game::GetResourceValue(*GameState::Player, etid, GameTime::Now()); }
    static void SetHeld(int etid, int amount) {
        game::SetResourceValue(*GameState::Player, etid, amount, GameTime::Now(), game::GrantContextType::Admin);
    }
    Puzzle puzzle;
};

TEST_F(PowerUpsTest, ButtonShowsQuantityOrPrice) {
    auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto face = [&] { return GetPowerUpFace(puzzle, PowerUpHint); };
    SetHeld(PowerUpHint, 2);
    EXPECT_EQ(face().Shows, PowerUpFace::Held);
    EXPECT_EQ(face().Quantity, 2);

    game::GrantExpiringResource(player, PowerUpHint, 1, now, 60, game::GrantContextType::Admin);
    EXPECT_EQ(face().Shows, PowerUpFace::TimeLimited);
    EXPECT_EQ(face().Quantity, 1) << "counts only the power-ups that expire";
    EXPECT_EQ(face().EndsAt, now + 60s);

    SetHeld(PowerUpHint, 0);
    player.record.clear_expiring_wallet();
    const int price = OfferResource(PowerUpHint, 1, {}).Price()->Amount;
    EXPECT_EQ(face().Shows, PowerUpFace::Coins);
    EXPECT_EQ(face().Price, 2 * price);

    game::GrantResourceDiscount(player, PowerUpHint, 50, now, 3600, game::GrantContextType::Admin);
    EXPECT_EQ(face().Shows, PowerUpFace::Discount);
    EXPECT_LT(face().Price, face().FullPrice);
    EXPECT_EQ(face().Percentage, 50);
    game::GrantResourceDiscount(player, PowerUpHint, 20, now, 60, game::GrantContextType::Admin);
    EXPECT_EQ(face().ChangesAt, now + 3600s) << "the larger discount ends last";
}

TEST_F(PowerUpsTest, MoreTimeAfterTheTurnCostsNoMoreThanThePowerUp) {
    EXPECT_LE(game::Tuning(*GameState::Player).turn_extend_coin_cost(),
              OfferResource(game::KnownETs::PowerUpTimeExtend, 1, {}).Price()->Amount);
}

TEST_F(PowerUpsTest, UseIsPaidWithAHeldPowerUpOrElseWithCoins) {
    SetHeld(PowerUpHint, 1);
    GiveCoins(1000);
    const int before = CoinsHeld(), price = OfferResource(PowerUpHint, 1, {}).Price()->Amount;
    const auto offer =
        OfferUse(PowerUpHint, "test", {game::CreateSetFlagCommand("helped", 1)}, [](int coins) { return coins + 7; });
    const auto withHeld = Pay(offer);
    RunUntilIdle();
    EXPECT_TRUE(withHeld.Result());
    EXPECT_TRUE(game::CheckFlag(*GameState::Player, "helped"));
    EXPECT_EQ(Held(PowerUpHint), 0);
    EXPECT_EQ(CoinsHeld(), before);

    const auto withCoins = Pay(offer);
    RunUntilIdle();
    EXPECT_TRUE(withCoins.Result());
    EXPECT_EQ(Held(PowerUpHint), 0);
    EXPECT_EQ(CoinsHeld(), before - price - 7);
}

TEST_F(PowerUpsTest, OfferTimesOutIfAnOpponentWaitsButNotDuringAVideo) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook watch(game::FeatureHooks::WatchRewardedVideo,
                               [](game::RewardedVideoOffer) -> platform::Task<game::WatchedVideo> {
                                   co_await platform::Wait(40s);
                                   co_return game::WatchedVideo{true, {}};
                               });
    for (const bool watches : {false, true}) {
        const auto payment = HelpOfferDialog::Display(
            {.Header = "More time?", .Source = "test", .Video = game::RewardedVideoOffer(), .IsOpponentWaiting = true});
        driver.Wait(20s);
        if (watches) driver.Tap("VideoButton");
        driver.Wait(42s);
        ASSERT_TRUE(payment.IsReady());
        EXPECT_EQ(payment.Result(), watches ? HelpPayment::Video : HelpPayment::Declined);
    }
}

TEST_F(PowerUpsTest, TapsGoToThePuzzle) {
    auto* node = ServiceLocator::UI->AddHUDElement("UI/Match/PowerUpBar");
    node->SetAnchors({.5f, .5f}, {.5f, .5f});
    node->SetSize({1162, 190});
    auto& bar = *node->Get<MatchPowerUpBar>();
    game::SetCounter(*GameState::Player, "MatchesStarted", 13); // newcomers see fewer power-ups
    puzzle.unusable = PowerUpSwap;
    bar.Init(puzzle);
    engine->Step();
    driver.Tap("PowerUpHint");
    driver.Tap("PowerUpSwap");
    puzzle.acceptsInput = false;
    driver.Tap("PowerUpHint");
    EXPECT_EQ(puzzle.log, "hint no swap ");

    // With this flag, the hint is free and works at any time.
    GameState::Player->record.mutable_flags()->insert({"power_up_hint_force_enabled", 1});
    driver.Tap("PowerUpHint");
    EXPECT_EQ(puzzle.log, "hint no swap hint for nothing ");
    puzzle.active = PowerUpHint;
    bar.SetVisible(true);
    driver.Tap("PowerUpHint");
    EXPECT_EQ(puzzle.log, "hint no swap hint for nothing ") << "the hint is already active";

    { // without `match`, this is a solo puzzle, where the first coins are free and need no video
        const game::TestHook noVideo(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
        puzzle.match.reset();
        driver.Wait(1s);
        const int coins = CoinsHeld();
        Tap("CoinsRVButton");
        EXPECT_EQ(CoinsHeld(), coins + 5);
        EXPECT_FALSE(driver.IsShown("CoinsRVButton")) << "only the first purchase is free";
        puzzle.match = Puzzle::MatchProgress();
    }

    static bool hasHighCpmVideo;
    hasHighCpmVideo = true;
    const game::TestHook video(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook highCpm(game::FeatureHooks::IsHighCpmVideoAvailable, [] { return hasHighCpmVideo; });
    const game::TestHook watch(game::FeatureHooks::WatchRewardedVideo,
                               [](game::RewardedVideoOffer offer) -> platform::Task<game::WatchedVideo> {
                                   hasHighCpmVideo = false;
                                   co_return game::WatchedVideo{true,
                                                                co_await EnqueueTogether(std::move(offer.Reward))};
                               });
    const int before = CoinsHeld();
    driver.Wait(1s);
    for (int video = 0; video < 3; ++video) {
        driver.Tap("CoinsRVButton");
        RunUntilIdle();
    }
    EXPECT_EQ(CoinsHeld(), before + 20 + 2 * 5) << "the first video pays more";
    EXPECT_FALSE(driver.IsShown("CoinsRVButton")) << "the daily limit has been reached";
    platform::DestroyNow(bar.node);
}

} // namespace client
