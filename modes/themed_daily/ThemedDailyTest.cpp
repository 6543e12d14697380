#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/practice/PracticeStarter.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/PracticeMatches.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/themed_daily/ThemedDailyPuzzleManager.h"
#include "modes/themed_daily/ThemedDailyRules.h"
#include "platform/core/Dates.h"
#include "platform/widgets/ScrollView.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

class ThemedDailyTest : public RunningGameTest {
protected:
    ThemedDailyTest() {
        UnlockByTurns(85);
        // Marks the brain challenge's dialog as seen, so that it does not open.
        GameState::Player->record.mutable_flags()->insert({game::BrainStartSeenFlag, 1});
    }
    static const ThemedDailyPuzzleManager& Manager() { return *ServiceLocator::ThemedDailyPuzzleManager; }
    static const game::PracticeMatch& Record() {
        return GameState::Player->record.practice_matches().at(std::string(game::ThemedDailyMatchId));
    }
    void Play() {
        WrapErrors(ServiceLocator::ThemedDailyPuzzleManager->Play());
        RunUntilIdle();
        CloseOpenDialogs();
    }
    /// Scrolls to the end of the match list.
    void ScrollDown() {
        driver.Find("MatchListView")->GetBelow<platform::ScrollView>()->SetNormalizedPosition({.5f, 0});
        RunUntilIdle();
    }
    /// Ends the match. The player has `score` points, the bot 50.
    void EndMatch(int score) {
        auto state = Record().save_state();
        for (auto& player : *state.mutable_players())
            player.set_score(player.player_id() == GameState::Player->record.id() ? score : 50);
        GameState::Player->record.mutable_practice_matches()
            ->at(std::string(game::ThemedDailyMatchId))
            .set_turn_count(4);
        WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(state, Record().unique_id(), false, "")));
        RunUntilIdle();
    }
};

TEST_F(ThemedDailyTest, AnUnfinishedMatchCanBeResumedFromItsRow) {
    const auto levels = std::exchange(ServiceLocator::LevelTemplates, nullptr);
    Play();
    EXPECT_TRUE(Manager().IsNewMatchAvailable()) << "the match remains available if no board could be created";
    ServiceLocator::LevelTemplates = levels;
    Play();
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
    const auto board = Record().save_state();
    EXPECT_TRUE(Manager().GetThemeInfo(board.theme()));
    EXPECT_GE(std::ranges::count_if(board.hints(), [](const auto& word) { return word.is_themed(); }), 4);
    EXPECT_FALSE(Record().opponent_name().empty());
    EXPECT_FALSE(Manager().IsNewMatchAvailable());

    engine->Pause();
    Start(); // restarts the game, as if the system had killed it in the background
    EXPECT_TRUE(Manager().HasUnfinishedMatch());
    CloseOpenDialogs();
    ScrollDown();
    Tap("playThemed");
    CloseOpenDialogs();
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
    EXPECT_EQ(Record().save_state().level_id(), board.level_id());
    Tap("BackButton");
    ASSERT_TRUE(driver.IsShown("ConfirmDialog")) << "leaving the match needs a confirmation";
    EXPECT_EQ(Read("ConfirmDialog/BodyText"), Loc::alize("back_to_lobby_prompt"))
        << "the dialog says that the match is kept";
    Tap("ConfirmDialog/GreenButton");
    CloseOpenDialogs();
    ScrollDown();
    EXPECT_TRUE(driver.IsShown("playThemed"));
}

TEST_F(ThemedDailyTest, AMatchWithoutATurnIsReplacedTheNextDay) {
    for (const bool isBegun : {false, true}) {
        SCOPED_TRACE(isBegun);
        Play();
        const std::string theme = Record().save_state().theme();
        if (isBegun) {
            Tap("StartGameBtn");
            CloseOpenDialogs();
        }
        Tap("BackButton");
        Tap("ConfirmDialog/GreenButton");
        EXPECT_TRUE(Manager().HasUnfinishedMatch()) << "the match can be continued on the same day";
        ComeBackAfter(std::chrono::hours(24));
        CloseOpenDialogs();
        EXPECT_EQ(Manager().HasUnfinishedMatch(), isBegun);
        Play();
        EXPECT_EQ(Record().save_state().theme() == theme, isBegun);
        Tap("BackButton");
        Tap("ConfirmDialog/GreenButton");
        CloseOpenDialogs();
    }
}

TEST_F(ThemedDailyTest, TheThemedMatchIsListedBesideManyOtherMatches) {
    for (int match = 0; match < 5; ++match) WrapErrors(PracticeStarter::Begin("Easy", "test"));
    RunUntilIdle();
    ASSERT_EQ(PracticeStarter::FindAll().size(), 5u);
    ScrollDown();
    EXPECT_TRUE(driver.IsShown("playThemed"));
}

TEST_F(ThemedDailyTest, AWinIsPaidOnceEvenIfTheGameWasKilled) {
    Play();
    EndMatch(70);
    const int coinsBefore = CoinsHeld();
    *GameState::Player->record.mutable_themed_daily_puzzle_state()->mutable_next_game_available_at() =
        game::ToTimestamp(GameTime::Now()); // makes the next match available, as if midnight had passed
    ServiceLocator::SimulationManager->ForceSave();
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 4);
    EXPECT_TRUE(Manager().IsNewMatchAvailable()) << "yesterday's match does not replace today's";
    Tap("take");
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 4);

    ComeBackAfter(std::chrono::hours(48));
    EXPECT_TRUE(Manager().IsNewMatchAvailable());
    auto& completedMatches = *GameState::Player->record.mutable_recent_matches_completed();
    *completedMatches.Add() = game::ThemedDailyMatchId;
    Play();
    EXPECT_TRUE(completedMatches.empty()) << "the new match has not been counted yet";
    const int coinsBeforeLoss = CoinsHeld();
    EndMatch(50);
    Start();
    EXPECT_EQ(CoinsHeld(), coinsBeforeLoss) << "a lost match pays nothing";
    EXPECT_FALSE(game::IsThemedMatchUnsettled(*GameState::Player)) << "the lost match is settled";
}

TEST_F(ThemedDailyTest, TheRewardIsShownOnce) {
    Play();
    Tap("BackButton");
    Tap("ConfirmDialog/GreenButton");
    CloseOpenDialogs();
    EndMatch(70);
    const int coinsBefore = CoinsHeld();
    for (const bool isFirst : {true, false}) {
        ServiceLocator::Matches->OnOpenMatchRequested(Record().unique_id());
        RunUntilIdle();
        ASSERT_TRUE(driver.IsShown("GameOverOverlay"));
        EXPECT_EQ(driver.IsShown("genericRewards"), isFirst);
        EXPECT_EQ(CoinsHeld(), coinsBefore + 4);
        Tap("GameOverOverlay/rematchButton"); // this button must open the home screen
        CloseOpenDialogs();
    }
    const auto markUnsettled = [] { GameState::Player->record.mutable_flags()->erase("themed_daily_settled"); };
    markUnsettled();
    WrapErrors(MatchHooks::Settlements.at(game::LocalMatchType::ThemedDaily)({.Outcome = MatchEnding::Lost}));
    EXPECT_EQ(CoinsHeld(), coinsBefore + 4) << "a defeat pays nothing";
    markUnsettled(); // as if the finished match had not been paid yet
    // A date far in the future, as set while the clock was wrong.
    *GameState::Player->record.mutable_themed_daily_puzzle_state()->mutable_next_game_available_at() =
        game::ToTimestamp(GameTime::Now() + std::chrono::days(300));
    Play();
    EXPECT_NE(Record().status(), game::MatchComplete) << "a new match has begun";
    EXPECT_EQ(CoinsHeld(), coinsBefore + 8) << "the finished match is paid before a new one replaces it";
}

} // namespace client

namespace game {

TEST(ThemedDailyRulesTest, PicksThemeBotAndDifficulty) {
    const auto templates = std::make_shared<client::TestTemplates>();
    templates->Add(KnownETs::FeatureThemedDailyPuzzle, "e_themed", R"({"themedDailyPuzzle": {
        "themeCycle": ["a", "b", "c"],
        "botDifficultiesByLeague": {"Default": {"botDifficultyCycle": [7, 8, 9]}}}})");
    LivePlayer player(templates);
    const auto& tuning = ThemedDailyTuning(player);
    const auto day = [](int number) {
        const Time midnight = platform::StartOf(std::chrono::year(2022) / 1 / 1) + std::chrono::days(number);
        return FromLocalTime(midnight + std::chrono::hours(12));
    };
    EXPECT_EQ(ThemeOfDay(tuning, day(0)), "a");
    EXPECT_EQ(ThemeOfDay(tuning, day(7)), "b");
    EXPECT_EQ(NextThemedDailyMatch(player, day(7)), day(8) - std::chrono::hours(12))
        << "the next match is available at local midnight";
    player.record.mutable_themed_daily_puzzle_state()->set_bot_cycle_index(5);
    EXPECT_EQ(ThemedBotDifficulty(player, ""), 9);
    EXPECT_EQ(ThemedBotDifficulty(player, "unheard of"), KnownETs::BotDifficultyEasy);

    ThemedDailyPuzzleConfig theme;
    (*theme.mutable_supported_difficulties())["HardThemed"] = false;
    EXPECT_EQ(ThemedDifficulty(theme, "Hard"), "");
    (*theme.mutable_supported_difficulties())["EasyThemed"] = true;
    EXPECT_EQ(ThemedDifficulty(theme, "Hard"), "EasyThemed");
}

} // namespace game
