#include "game/GameTest.h"
#include "modes/race/RaceModeDialog.h"
#include "modes/race/RaceModeMatchWidget.h"
#include "state/ISimulationManager.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"

namespace client {

class RaceTest : public RunningGameTest {
protected:
    RaceTest() {
        UnlockByTurns(1000);
        game::SetCounter(*GameState::Player, "MatchesStarted", 200);
        for (TimeSpan offset{}; game::FindOpenRace(*GameState::Player, GameTime::Now()) < 0;
             offset += std::chrono::hours(6))
            ServiceLocator::Time->SetTimeOffset(offset); // moves the clock to the next race
    }
    void StartRace(int expectedPlace) {
        WrapErrors(ServiceLocator::RaceMode->StartNewRace());
        RunUntilIdle();
        GameState::Player->record.mutable_race_mode_state()->set_expected_player_rank(expectedPlace);
    }
    void PlaceLetters(int letters) {
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::SubmitTurn, {{game::CorrectLetters, letters}}));
        RunUntilIdle();
    }
    const game::TestHook<decltype(game::FindRaceRivals)> rivals{
        game::FindRaceRivals, [] { return std::vector<std::int64_t>{11, 12, 13, 14, 15, 16}; }};
};

TEST_F(RaceTest, RivalsStayCloseAndThePrizeIsPaidOnce) {
    const struct {
        int place, coins;
        game::RacePhase expectedRound;
    } cases[] = {{0, 10, game::RacePhase::OverPlaced},
                 {1, 5, game::RacePhase::OverPlaced},
                 {2, 3, game::RacePhase::OverPlaced},
                 {3, 0, game::RacePhase::OverPlaced}}; // the fourth place has no prize
    for (const auto& c : cases) {
        SCOPED_TRACE(c.place);
        StartRace(c.place);
        EXPECT_EQ(RaceModeManager::Standing().Rivals.size(), 4u);
        // Moves the race's start back by two minutes. In the first minute, the rivals stay so close to the player that
        // some have equal scores.
        *GameState::Player->record.mutable_race_mode_state()->mutable_started_at() =
            game::ToTimestamp(GameTime::Now() - std::chrono::minutes(2));
        for (int letters = 0; letters < 45; letters += 5) {
            PlaceLetters(5);
            const auto standing = RaceModeManager::Standing();
            for (const int score : standing.Scores) EXPECT_LE(std::abs(score - standing.Score), 4);
            std::set<int> points(standing.Scores.begin(), standing.Scores.end());
            points.insert(standing.Score);
            EXPECT_EQ(points.size(), 5u) << "no two racers have the same score";
            EXPECT_EQ(standing.Round, game::RacePhase::Active);
        }
        PlaceLetters(5);
        EXPECT_EQ(RaceModeManager::Standing().Round, c.expectedRound);
        EXPECT_EQ(RaceModeManager::Standing().HasReward(), c.coins > 0);
        const int coins = CoinsHeld();
        for (int taps = 0; taps < 3; ++taps) WrapErrors(ServiceLocator::RaceMode->Claim());
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld(), coins + c.coins);
    }
}

TEST_F(RaceTest, ARaceSurvivesARestartAndADoubleTap) {
    std::set<int> places;
    for (int races = 0; races < 60; ++races) {
        GameState::Player->record.clear_race_mode_state();
        WrapErrors(ServiceLocator::RaceMode->StartNewRace());
        places.insert(GameState::Player->record.race_mode_state().expected_player_rank());
    }
    EXPECT_EQ(*places.begin(), 0) << "some races are meant to be won by the player";
    EXPECT_GT(places.size(), 1u) << "not all races are meant to be won by the player";
    GameState::Player->record.clear_race_mode_state();
    StartRace(1);
    PlaceLetters(5);
    const auto previousRace = RaceModeManager::Standing();
    StartRace(1);
    EXPECT_EQ(RaceModeManager::Standing().Score, 5);
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(RaceModeManager::Standing().Rivals, previousRace.Rivals);
    EXPECT_EQ(RaceModeManager::Standing().Scores, previousRace.Scores);
    CloseOpenDialogs();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureRaceMode, "test");
    RunUntilIdle();
    Tap("RaceModeDialog/play");
    EXPECT_TRUE(driver.IsShown("AlertDialog")) << "without a connection, a message appears instead of a match";
}

TEST_F(RaceTest, EqualScoresShareAPlace) {
    const struct {
        std::vector<int> rivals;
        int score, place;
        std::vector<int> places;
    } cases[] = {{{0, 0, 0, 0}, 0, -1, {-1, -1, -1, -1}},
                 {{20, 20, 12, 7}, 12, 1, {0, 0, 1, 2}},
                 {{50, 46, 46, 40}, 46, 1, {0, 1, 1, 2}}};
    StartRace(1);
    auto& race = *GameState::Player->record.mutable_race_mode_state();
    auto& goal = (*GameState::Player->record
                       .mutable_achievement_states())[RaceModeManager::Standing().Config->achievement_etid()];
    for (const auto& c : cases) {
        race.mutable_last_bot_scores()->Assign(c.rivals.begin(), c.rivals.end());
        goal.set_score(c.score);
        EXPECT_EQ(RaceModeManager::Standing().Place, c.place) << c.score;
        EXPECT_EQ(RaceModeManager::Standing().Places, c.places) << c.score;
    }
}

TEST_F(RaceTest, TheBoardShowsTheRaceUntilItsResultIsSeen) {
    const Match classic{}, practice{.IsPractice = true};
    EXPECT_FALSE(RaceModeMatchWidget::ShouldShow(classic));
    StartRace(0);
    EXPECT_TRUE(RaceModeMatchWidget::ShouldShow(classic));
    EXPECT_FALSE(RaceModeMatchWidget::ShouldShow(practice));
    PlaceLetters(50);
    EXPECT_TRUE(RaceModeMatchWidget::ShouldShow(classic));
    CloseOpenDialogs();
    for (const bool claimsReward : {false, true}) {
        SCOPED_TRACE(claimsReward);
        if (!RaceModeManager::Standing().HasReward()) {
            StartRace(0);
            PlaceLetters(50);
        }
        const int coinsBefore = CoinsHeld();
        TapCard("UI/Carousel/RaceModeCarouselItem", "card/open");
        EXPECT_EQ(Read("RaceModeDialog/prizes[0]/placeLabel"), "1");
        EXPECT_EQ(Read("RaceModeDialog/Quantity[0]"), "x10") << "the prize of the current race";
        EXPECT_FALSE(RaceModeMatchWidget::ShouldShow(classic));
        claimsReward ? Tap("RaceModeDialog/claim") : PressBack();
        EXPECT_EQ(CoinsHeld(), coinsBefore + 10);
        CloseOpenDialogs();
    }
}

TEST_F(RaceTest, ALostRaceIsAnnouncedOnce) {
    const auto openAndCloseDialog = [this](bool isFirst) {
        WrapErrors(RaceModeDialog::Display("test"));
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("RaceModeDialog/closeButton"), !isFirst);
        CloseOpenDialogs();
    };
    StartRace(2);
    PlaceLetters(49);
    ASSERT_EQ(RaceModeManager::Standing().Round, game::RacePhase::Active)
        << "two rivals have finished, but three places win a prize";
    GameState::Player->record.clear_race_mode_state();
    StartRace(3);
    openAndCloseDialog(true);
    PlaceLetters(49);
    ASSERT_EQ(RaceModeManager::Standing().Round, game::RacePhase::OverLost);
    EXPECT_TRUE(RaceModeDialog::IsDue());
    openAndCloseDialog(false);
    EXPECT_FALSE(RaceModeDialog::IsDue());
}

TEST_F(RaceTest, AnOpenDialogShowsTheResultAfterTheEventCloses) {
    const auto advanceClock = [this](std::chrono::hours time) {
        platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(time));
        RunUntilIdle();
    };
    for (const bool isLast : {false, true}) {
        SCOPED_TRACE(isLast);
        while (isLast && game::FindOpenRace(*GameState::Player, GameTime::Now() + std::chrono::hours(6)) >= 0)
            advanceClock(std::chrono::hours(6));
        CloseOpenDialogs();
        StartRace(0);
        WrapErrors(RaceModeDialog::Display("test"));
        RunUntilIdle();
        const auto lastMinute = GameTime::Now() + std::chrono::minutes(24 * 60 - 1);
        EXPECT_EQ(game::GetRaceStanding(*GameState::Player, lastMinute).Round, game::RacePhase::Active);
        advanceClock(std::chrono::hours(24));
        PlaceLetters(50);
        EXPECT_FALSE(RaceModeManager::Standing().HasReward()) << "the player has finished too late";
        EXPECT_EQ(RaceModeManager::CanStart(), !isLast);
        EXPECT_EQ(driver.IsShown("RaceModeDialog/again"), !isLast) << "the button is hidden if no other race can start";
        EXPECT_EQ(driver.IsShown("RaceModeDialog/continueButton"), isLast);
        if (isLast) continue;
        Tap("RaceModeDialog/again");
        PressBack(); // closes the dialog with the rules
        EXPECT_EQ(RaceModeManager::Standing().Round, game::RacePhase::Active);
    }
}

TEST_F(RaceTest, BetweenRacesThePlayerSeesWhenTheNextOneStarts) {
    const auto nextRace = GameTime::Now() + game::TimeUntilNextRace(*GameState::Player, GameTime::Now());
    EXPECT_LT(game::FindOpenRace(*GameState::Player, nextRace - std::chrono::seconds(1)), 0);
    EXPECT_GE(game::FindOpenRace(*GameState::Player, nextRace), 0);
    platform::MainLoop::Get().AdvanceSuspended(nextRace - GameTime::Now() - std::chrono::minutes(90));
    RunUntilIdle();
    CloseOpenDialogs();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureRaceMode, "test");
    RunUntilIdle();
    EXPECT_EQ(Read("RaceModeTutorialDialog/descLabel"), "Starts in 1h 29m");
}

TEST_F(RaceTest, AWonRewardIsGrantedWhenThePlayerReturns) {
    for (const int days : {1, 9}) {
        SCOPED_TRACE(days);
        StartRace(1);
        PlaceLetters(50);
        const int coinsBefore = CoinsHeld();
        ComeBackAfter(std::chrono::hours(24 * days));
        CloseOpenDialogs();
        EXPECT_GE(CoinsHeld(), coinsBefore + 5); // may be more, since the login calendar can also grant coins
        EXPECT_FALSE(RaceModeManager::Standing().HasReward());
    }
}

} // namespace client
