#include "game/GameTest.h"
#include "match/rules/MatchHooks.h"
#include "modes/events/EventDialog.h"
#include "modes/events/EventPrizes.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "modes/survivor/SurvivorModeView.h"
#include "modes/survivor/SurvivorRoundEndDialog.h"
#include "modes/survivor/SurvivorRoundStartDialog.h"
#include "platform/scene/Assets.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"

namespace client {

/// Starts on the home screen, with the mode unlocked.
class SurvivorTest : public RunningGameTest {
protected:
    SurvivorTest() {
        UnlockByTurns(1000);
        (*GameState::Player->record.mutable_experiment_overrides())["feature_daily_login_calendar"] = 0;
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        ServiceLocator::SimulationManager->ForceSave();
    }
    static const game::SurvivorModeState& State() { return GameState::Player->record.survivor_mode_state(); }
    void EnterTournament() {
        ShowSurvivorMode("test");
        RunUntilIdle();
        Tap("SurvivorModeView/play");
        ASSERT_TRUE(driver.IsShown("SurvivorRoundStartDialog"));
        Tap("SurvivorRoundStartDialog/start");
    }
    /// Ends the round like the board does, but without placing letters.
    void EndRound(bool didSurvive) {
        WrapErrors(MatchHooks::EndSurvivorRound(didSurvive, didSurvive ? State().letters_goal() : 0));
        RunUntilIdle();
    }
};

TEST_F(SurvivorTest, SurvivingAllRoundsWinsThePrizeOnce) {
    const int tickets = SurvivorModeManager::Tickets(), coins = CoinsHeld();
    EnterTournament();
    EXPECT_EQ(SurvivorModeManager::Tickets(), tickets - 1);
    EXPECT_EQ(State().players_remaining(), 25);
    for (int round = 1; round < 5; ++round) {
        const int playersBefore = State().players_remaining();
        EndRound(true);
        EXPECT_LT(State().players_remaining(), playersBefore);
        ASSERT_TRUE(driver.IsShown("SurvivorRoundEndDialog"));
        EXPECT_EQ(Read("SurvivorRoundEndDialog/LetterPointsLabel"), std::to_string(State().letters_goal()));
        EXPECT_EQ(Read("SurvivorRoundEndDialog/TaskPointsLabel"), "10");
        Tap("SurvivorRoundEndDialog/continue");
        ASSERT_TRUE(driver.IsShown("SurvivorRoundStartDialog")) << round;
        Tap("SurvivorRoundStartDialog/start");
    }
    EndRound(true);
    ASSERT_TRUE(driver.IsShown("SurvivorRewardDialog"));
    EXPECT_EQ(CoinsHeld(), coins + 10);
    const int points = State().total_letter_points();
    EXPECT_EQ(Read("SurvivorRewardDialog/TotalScoreLabel"), std::to_string(points + 5 * 10 + 50));
    EXPECT_EQ(Read("SurvivorRewardDialog/LeagueScoreLabel"), "x30");
    WrapErrors(ServiceLocator::SurvivorModeManager->EndTournament(true));
    static int ads;
    ads = 0;
    const game::TestHook interstitials(game::FeatureHooks::ShowInterstitial, [](std::string) -> platform::Task<bool> {
        ++ads;
        co_return true;
    });
    Tap("SurvivorRewardDialog/claim");
    EXPECT_EQ(ads, 1) << "an interstitial is shown";
    EXPECT_EQ(CoinsHeld(), coins + 10);
    EnterTournament();
    EXPECT_EQ(State().round_index(), 0) << "the next tournament begins with the first round";
}

TEST_F(SurvivorTest, AVictoryIsPaidEvenIfTheGameIsKilled) {
    EnterTournament();
    for (int round = 1; round < 5; ++round) {
        EndRound(true);
        Tap("SurvivorRoundEndDialog/continue");
        Tap("SurvivorRoundStartDialog/start");
    }
    ServiceLocator::SimulationManager->ForceSave();
    const int coins = CoinsHeld();
    EndRound(true);
    Start(); // restarts the game from its last save
    EXPECT_FALSE(game::IsSurvivorRunning(GameState::Player->record));
    EXPECT_TRUE(GameState::Player->record.pending_rewards().empty());
    EXPECT_EQ(CoinsHeld(), coins + 10);
}

TEST_F(SurvivorTest, ALostRoundCanBeBoughtBack) {
    GiveCoins(-CoinsHeld());
    EnterTournament();
    EndRound(false);
    EXPECT_EQ(Read("SurvivorRoundEndDialog/BuyBackInCostLabel"), "2");
    Tap("SurvivorRoundEndDialog/buyBack");
    for (const char* offered : {"AdLadderDialog", "ShopDialog"})
        if (driver.IsShown(offered)) PressBack();
    ASSERT_TRUE(driver.IsShown("SurvivorRoundEndDialog")) << "the dialog stays open";
    GiveCoins(2);
    const auto levels = std::exchange(ServiceLocator::LevelTemplates, nullptr); // makes the creation of boards fail
    Tap("SurvivorRoundEndDialog/buyBack");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(CoinsHeld(), 2);
    ServiceLocator::LevelTemplates = levels;
    Tap("SurvivorRoundEndDialog/buyBack");
    EXPECT_EQ(CoinsHeld(), 0);
    EXPECT_TRUE(driver.IsShown("SurvivorRoundStartDialog"));
    EXPECT_EQ(State().round_index(), 1);
    ServiceLocator::SimulationManager->ForceSave();
    for (int start = 0; start < 2; ++start) {
        Start();
        EXPECT_EQ(CoinsHeld(), 2) << "a purchase is refunded if the game is killed before the round";
    }
    CloseOpenDialogs();
    EnterTournament();
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(CoinsHeld(), 2) << "nothing is refunded for a round that cost nothing";
}

TEST_F(SurvivorTest, TheBoardStaysOpenUntilTheResultIsSeen) {
    EnterTournament();
    const auto round = MatchHooks::EndSurvivorRound(true, State().letters_goal());
    RunUntilIdle();
    const auto levels = std::exchange(ServiceLocator::LevelTemplates, nullptr); // makes the creation of boards fail
    Tap("SurvivorRoundEndDialog/continue");
    Tap("AlertDialog/ButtonText");
    ServiceLocator::LevelTemplates = levels;
    Tap("SurvivorRoundEndDialog/leave");
    Tap("ConfirmDialog/GreyButton");
    ASSERT_TRUE(driver.IsShown("SurvivorRoundEndDialog")) << "the dialog stays open if the player does not confirm";
    Tap("SurvivorRoundEndDialog/leave");
    Tap("ConfirmDialog/GreenButton");
    ASSERT_TRUE(driver.IsShown("SurvivorRewardDialog"));
    EXPECT_FALSE(round.IsReady()) << "the round ends only when the result is closed, or other dialogs would cover it";
    Tap("SurvivorRewardDialog/claim");
    EXPECT_TRUE(round.IsReady());
}

TEST_F(SurvivorTest, LeavingPaysThePlaceOnce) {
    EnterTournament();
    auto& state = *GameState::Player->record.mutable_survivor_mode_state();
    state.set_players_remaining(6);
    WrapErrors(SurvivorRoundEndDialog::Display({}));
    RunUntilIdle();
    EXPECT_EQ(Read("SurvivorRoundEndDialog/Quantity"), "x5") << "the league points for the sixth place";
    PressBack();
    state.set_players_remaining(25);
    EndRound(false);
    const int coins = CoinsHeld(), place = State().players_remaining();
    driver.Tap("SurvivorRoundEndDialog/quit");
    WrapErrors(ServiceLocator::SurvivorModeManager->EndTournament(false));
    RunUntilIdle();
    const auto* reward = game::FindSurvivorReward(game::SurvivorTuning(*GameState::Player)->reward_tuning(), place);
    EXPECT_EQ(CoinsHeld() - coins, reward ? reward->rewards(0).grant_amount() : 0);
}

TEST_F(SurvivorTest, AnInterruptedTournamentPaysTheReachedPlace) {
    EnterTournament();
    for (int round = 1; round < 4; ++round) {
        EndRound(round > 2);
        if (round < 3) EXPECT_EQ(Read("SurvivorRoundEndDialog/BuyBackInCostLabel"), std::to_string(round + 1));
        Tap(round > 2 ? "SurvivorRoundEndDialog/continue" : "SurvivorRoundEndDialog/buyBack");
        Tap("SurvivorRoundStartDialog/start");
    }
    EndRound(true); // the restart below interrupts the tournament before its next round
    const auto* reward = game::FindSurvivorReward(game::SurvivorTuning(*GameState::Player)->reward_tuning(),
                                                  State().players_remaining());
    ASSERT_TRUE(reward);
    const int amount = reward->rewards(0).grant_amount();
    const int coinsBefore = CoinsHeld();
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_FALSE(game::IsSurvivorRunning(GameState::Player->record));
    const auto getPaidPrize =
        [coinsBefore] { // the home screen may have granted the prize already; otherwise it is still pending
            const auto& pendingRewards = GameState::Player->record.pending_rewards();
            return CoinsHeld() - coinsBefore +
                   (pendingRewards.empty() ? 0 : pendingRewards[0].rewards(0).grant_amount());
        };
    EXPECT_EQ(getPaidPrize(), amount);
    engine->Pause();
    Start();
    EXPECT_EQ(getPaidPrize(), amount);
}

TEST_F(SurvivorTest, ATicketIsRefundedIfNoRoundHasBegun) {
    const int tickets = SurvivorModeManager::Tickets();
    ShowSurvivorMode("test");
    RunUntilIdle();
    const auto levels = std::exchange(ServiceLocator::LevelTemplates, nullptr); // makes the creation of boards fail
    Tap("SurvivorModeView/play");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(SurvivorModeManager::Tickets(), tickets);
    ServiceLocator::LevelTemplates = levels;
    driver.Tap("SurvivorModeView/play");
    driver.Wait(platform::Seconds(1)); // opponents are still taking their seats, so no round has begun
    EXPECT_EQ(SurvivorModeManager::Tickets(), tickets - 1);
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(SurvivorModeManager::Tickets(), tickets);
    EXPECT_FALSE(game::IsSurvivorRunning(GameState::Player->record));
}

TEST_F(SurvivorTest, WithoutATicketAVideoIsRequired) {
    game::SetResourceValue(*GameState::Player, game::KnownETs::SurvivorModeTicket, 1, GameTime::Now(),
                           game::GrantContextType::Admin);
    for (const bool hasTicket : {true, false}) {
        const auto started = ServiceLocator::SurvivorModeManager->StartNewTournament();
        RunUntilIdle();
        EXPECT_EQ(started.Result(), hasTicket);
    }
    TapCard("UI/Carousel/SurvivorModeCarouselItem", "card/play");
    EXPECT_EQ(Read("SurvivorModeView/Quantity[0]"), "x10") << "the prize of the winner";
    Tap("SurvivorModeView/watch");
    Tap("SurvivorRoundStartDialog/start");
    GameState::Player->record.mutable_survivor_mode_state()->mutable_board_state()->set_difficulty("Hard");
    for (const bool isWatched : {true, false}) {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                    isWatched ? game::FeatureHooks::WatchRewardedVideo : &GiveNoVideo);
        const auto seconds = SurvivorRoundStartDialog::Display();
        RunUntilIdle();
        Tap("SurvivorRoundStartDialog/watch");
        EXPECT_EQ(seconds.Result(), isWatched ? 90 + 20 : 90) << "the time limit of a large board";
    }
    EXPECT_EQ(SurvivorModeManager::Tickets(), 0);
    engine->Step(std::chrono::hours(13));
    RunUntilIdle();
    EXPECT_EQ(SurvivorModeManager::Tickets(), 1) << "a ticket is restored while the game runs";
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    engine->Step(std::chrono::hours(13));
    RunUntilIdle();
    EXPECT_EQ(SurvivorModeManager::Tickets(), 2) << "another ticket is restored after a restart";
}

/// Starts the game on a Thursday, while the weekly ranking is running.
class SurvivorRankingTest : protected TestService, public GameTest {
protected:
    SurvivorRankingTest() : TestService(SettingsWithCommunity()) {
        host.SetClockOffset(24 * 60 * 60);
        Start();
        UnlockByTurns(1000);
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        ServiceLocator::SimulationManager->ForceSave();
        Start();
    }
    static int Points() {
        const auto ranking = ServiceLocator::SurvivorModeManager->FindLeaderboard();
        return ranking ? ServiceLocator::Social->Events->GetScore(*ranking) : -1;
    }
    static const game::SurvivorModeState& State() { return SurvivorModeManager::State(); }
};

TEST_F(SurvivorRankingTest, LettersRoundsAndPlacesEarnRankingPoints) {
    ASSERT_EQ(Points(), 0);
    auto& state = *GameState::Player->record.mutable_survivor_mode_state();
    const auto play = [&](int round, bool didSurvive) {
        const auto entered = ServiceLocator::SurvivorModeManager->StartNewTournament();
        RunUntilIdle();
        ASSERT_TRUE(entered.Result());
        state.set_round_index(round);
        WrapErrors(MatchHooks::EndSurvivorRound(didSurvive, 2));
        RunUntilIdle();
    };
    play(4, false);
    EXPECT_EQ(Points(), 2 + 25) << "the points of a good place, though the last round was lost";
    PressBack();
    play(0, true);
    EXPECT_EQ(Points(), 27 + 2 + 10);
    WrapErrors(Enqueue(game::CreateSurvivorModeEndRoundCommand(state.players_remaining() - 4, 0, 0)));
    RunUntilIdle();
    ServiceLocator::SimulationManager->ForceSave();
    for (int starts = 0; starts < 2; ++starts) {
        Start();
        EXPECT_EQ(Points(), 39 + 25);
    }
}

TEST_F(SurvivorRankingTest, TheRankingShowsThePlayerAndTheTimeLeft) {
    for (int i = 0; i < 9 && ServiceLocator::UI->IsDialogOpen(); ++i) PressBack();
    WrapErrors(OpenEvent(*ServiceLocator::SurvivorModeManager->FindLeaderboard()));
    RunUntilIdle();
    EXPECT_NE(platform::DumpScene().find(R"(text="YOU")"), std::string::npos);
    EXPECT_TRUE(Read("SurvivorModeView/timerLabel/Label").ends_with("left"));
}

TEST_F(SurvivorRankingTest, TheRankingPrizeIsGrantedOnce) {
    const auto claim = [this] {
        const auto grants = ServiceLocator::SurvivorModeManager->ClaimLastRanking();
        RunUntilIdle();
        return grants.Result().size();
    };
    EXPECT_EQ(claim(), 0u) << "no reward, since the player had no place in an earlier ranking";
    ServiceLocator::Social->Events->AddPoints(*ServiceLocator::SurvivorModeManager->FindLeaderboard(), 90'000);
    WrapErrors(ServiceLocator::SurvivorModeManager->StartNewTournament()); // another tournament in the same week
    const auto previousRankingId = State().last_leaderboard_instance_id();
    RunUntilIdle();
    // A ranking brings a prize from the service and a ticket from the game. This loop claims only the prize, after an
    // absence of weeks; the ticket must still be granted below.
    for (const int day : {20, 21, 22}) {
        ServiceLocator::SimulationManager->ForceSave();
        host.SetClockOffset(day * 24 * 60 * 60);
        Start();
        for (const EventInstance& event : FindUnclaimedEvents()) WrapErrors(ClaimEventPrize(event));
        RunUntilIdle();
    }
    const int tickets = SurvivorModeManager::Tickets();
    host.Fail("Social/Event/ClaimRewards", 100);
    EXPECT_EQ(claim(), 0u) << "no reward while the place is unknown";
    host.Fail("Social/Event/ClaimRewards", 0);
    for (int visits = 0; visits < 2; ++visits) {
        CloseOpenDialogs();
        ShowSurvivorMode("test");
        RunUntilIdle();
        EXPECT_EQ(SurvivorModeManager::Tickets(), tickets + 1);
        CloseOpenDialogs();
        PressBack();
    }
    const auto currentRankingId = State().last_leaderboard_instance_id();
    // Reports the results of both rankings again, which happens if the clock was wrong. The player must not get another
    // ticket.
    for (const auto& [ranking, place] : {std::pair(previousRankingId, -1), {currentRankingId, 1}})
        WrapErrors(Enqueue(game::CreateSurvivorModeLeaderboardCommand(ranking, place)));
    EXPECT_EQ(SurvivorModeManager::Tickets(), tickets + 1);
}

} // namespace client
