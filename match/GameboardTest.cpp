#include "match/board/BoardZoom.h"
#include "match/board/TurnLine.h"
#include "match/board/TurnPace.h"
#include "match/BoardTest.h"

#include "analytics/AnalyticsManager.h"
#include "app/PlayerPreferencesManager.h"
#include "levels/LevelCreatorManager.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/practice/PracticeStarter.h"
#include "match/records/MatchResult.h"
#include "match/waiting/Opponent.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/DeviceStore.h"
#include "platform/input/Input.h"
#include "platform/run/WindowLoop.h"
#include "platform/widgets/Button.h"
#include "simulation/TestSimulation.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/PlayerNames.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

class GameboardTest : public BoardTest {};

static game::QuibbletGameState SmallBoard() {
    return game::test::MakeBoard(3, 3, {{"car", {0, 0}}, {"ape", {0, 1}, true}, {"nest", {2, 0}}},
                                 game::ComputerPlayerId);
}

TEST_F(GameboardTest, IsPlayedToTheEndAndStored) {
    std::map<StatsAction, int> eventCounts;
    ServiceLocator::Analytics = std::make_shared<AnalyticsManager>();
    ServiceLocator::Analytics->AddProvider([&](StatsAction action, const StatsProps&) { ++eventCounts[action]; });
    Begin(game::test::MakeBoard(4, 4,
                                {{"cart", {0, 0}}, {"ape", {0, 1}, true}, {"pens", {1, 1}}, {"tea", {0, 3}, true}},
                                game::ComputerPlayerId));
    int turns = 0;
    while (!SavedMatch().save_state().history().empty() || turns == 0) {
        if (SavedMatch().status() == game::MatchComplete || turns == 20) break;
        ++turns;
        PlaceAllLetters();
        driver.Tap("SubmitButton");
        ContinueToNextTurn();
    }
    EXPECT_EQ(SavedMatch().status(), game::MatchComplete);
    const auto& state = SavedMatch().save_state();
    EXPECT_EQ(game::BoardGrid(state).CountOpen(), 0);
    EXPECT_GT(state.history().rbegin()->letters_placed_size(), 0)
        << "the match ends with the turn that fills the board";
    int scores[2] = {};
    for (const auto& turn : state.history()) scores[turn.player_id() == game::test::me ? 0 : 1] += turn.total_score();
    EXPECT_EQ(game::FindPlayer(state, game::test::me)->score(), scores[0]);
    EXPECT_EQ(game::FindPlayer(state, game::ComputerPlayerId)->score(), scores[1]);
    EXPECT_EQ(ResultOf(board->Model().Match(), state)->MyPerformance.turns_submitted(), turns);

    const auto* topmost = std::ranges::max(Tiles(), {}, [](const auto* tile) { return tile->node->SiblingIndex(); });
    EXPECT_FALSE(topmost->IsLetterCell()) << "letter cells must not cover the arrows of clue cells";

    board->StartGameLoop(); // opens the finished match again
    ContinueToNextTurn();
    EXPECT_EQ(GameState::Player->record.recent_matches_completed_size(), 1);
    EXPECT_FALSE(std::filesystem::exists(*LocalTurnState::GetSavePath(board->Model().Match())));
    EXPECT_EQ(eventCounts[StatsAction::game_started], 1);
    EXPECT_EQ(eventCounts[StatsAction::turn_finished], turns);
    EXPECT_EQ(eventCounts[StatsAction::game_finished], 1);
    ServiceLocator::Analytics = nullptr;

    GameState::Player->record.clear_flags(); // without these flags, the player seems to be a newcomer
    EXPECT_FALSE(PracticeStarter::FindTutorialMatch()) << "a finished match does not reopen by itself";
    driver.Tap("rematchButton");
    ContinueToNextTurn();
    EXPECT_NE(board->Model().Match().UniqueId, "m1") << "a new match has begun";
}

TEST_F(GameboardTest, RestoresAnUnfinishedTurn) {
    Begin(SmallBoard());
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const std::string text = letter->Letter();
    driver.Drag(letter->node->Name(), "Tile_0_2");
    driver.Wait(Seconds(3));
    const float timeLeft = Turn().TimeRemaining;
    board->ExitMatchView();
    driver.Wait(Seconds(5));

    Open();
    const auto placed = Letters().LettersIn(LetterPlace::Tile);
    ASSERT_EQ(placed.size(), 1);
    EXPECT_EQ(placed.front()->Letter(), text);
    EXPECT_EQ(placed.front()->place, LetterPlace::On({0, 2}));
    EXPECT_EQ(Letters().LettersIn(LetterPlace::Tray).size(), 4);
    EXPECT_NEAR(Turn().TimeRemaining, timeLeft, 2);
}

TEST_F(GameboardTest, ATappedLetterMovesToTheNextTappedCell) {
    Begin(SmallBoard());
    const auto tray = Letters().LettersIn(LetterPlace::Tray);
    driver.Tap(tray[0]->node->Name());
    driver.Tap(tray[1]->node->Name()); // replaces the selection
    driver.Tap("Tile_0_0");
    EXPECT_EQ(tray[0]->place.kind, LetterPlace::Tray);
    EXPECT_EQ(tray[1]->place, LetterPlace::On({0, 0}));
    RunUntilIdle();
    driver.Tap("Tile_0_0"); // selects the letter on the board
    driver.Tap("Tile_0_1");
    EXPECT_EQ(tray[1]->place, LetterPlace::On({0, 1}));
    driver.Tap("Tile_0_0"); // does nothing, since no letter is selected
    EXPECT_EQ(Letters().LettersIn(LetterPlace::Tile).size(), 1);
}

TEST_F(GameboardTest, LettersSavedInInvalidPlacesReturnToTheTray) {
    Begin(SmallBoard());
    auto& saved = Turn().LocalLetters;
    saved[0].TrayIndex = 9;
    saved[1].InTray = false;
    saved[1].Row = 7;
    saved[2].TrayIndex = saved[3].TrayIndex;
    board->ExitMatchView();
    Open();
    std::set<int> slots;
    for (const auto& letter : Letters().LettersIn(LetterPlace::Tray)) slots.insert(letter->place.slot);
    EXPECT_EQ(slots, (std::set{0, 1, 2, 3, 4}));
}

TEST_F(GameboardTest, TheClockStartsWhenThePlayerStartsTheTurn) {
    Begin(SmallBoard());
    Pass();
    RunUntilIdle(); // meanwhile, the bot takes its turn
    ASSERT_TRUE(driver.IsShown("StartGameBtn"));
    const float timeLeft = Turn().TimeRemaining;
    EXPECT_EQ(timeLeft, 120) << "a turn against a bot is longer than one against a person";
    driver.Wait(Seconds(5));
    EXPECT_EQ(Turn().TimeRemaining, timeLeft);
    EXPECT_FALSE(Letters().AllLetters().front()->isDraggable);
    EXPECT_TRUE(driver.IsShown("TrashCanDisabledState"));

    board->ExitMatchView();
    board->StartGameLoop(); // the player returns, and can begin the turn again
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("StartTurnSplash"));
    board->ExitMatchView();
    Open();
    EXPECT_FALSE(driver.IsShown("BoardCover"));
    EXPECT_FALSE(Letters().AllLetters().empty());
    driver.Wait(Seconds(5));
    EXPECT_LT(Turn().TimeRemaining, timeLeft - 4);
}

TEST_F(GameboardTest, SubmittingNoLettersNeedsConfirmation) {
    Begin(SmallBoard());
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(1));
    const float timeLeft = Turn().TimeRemaining;
    driver.Wait(Seconds(5));
    EXPECT_EQ(Turn().TimeRemaining, timeLeft);
    driver.Tap("ConfirmDialog/GreyButton");
    RunUntilIdle();
    EXPECT_TRUE(SavedMatch().save_state().history().empty());
    EXPECT_EQ(PlaceAllLetters(1), 1);
    driver.Tap("SubmitButton");
    RunUntilIdle();
    EXPECT_EQ(SavedMatch().save_state().history_size(), 2) << "the bot has taken its turn";
}

TEST_F(GameboardTest, ThePlayersRecordCountsMatchesAndTurns) {
    Begin(SmallBoard());
    const int placed = PlaceAllLetters();
    GameState::HasSubmittedTurnSinceLastAd = false;
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_TRUE(GameState::HasSubmittedTurnSinceLastAd) << "otherwise no ad would ever be shown";
    const auto& player = GameState::Player->record;
    EXPECT_EQ(game::GetCounterValue(player, "MatchesStarted"), 1);
    EXPECT_EQ(game::GetCounterValue(player, "EasyMatchesStarted"), 1);
    EXPECT_EQ(player.turns_completed(), 1);
    EXPECT_EQ(game::GetCounterValue(player, game::Counter_TurnsCompletedForFeatures), 1)
        << "counts the turns that unlock features";
    const auto& stats = player.player_stats().at("Practice");
    EXPECT_EQ(stats.turns_submitted(), 1);
    EXPECT_EQ(stats.total_letters_completed(), placed);
    EXPECT_EQ(stats.best_turn_to_date(), SavedMatch().save_state().history(0).total_score());
}

TEST_F(GameboardTest, TheFirstTurnShowsWhereLettersBelongBeforeItCanEnd) {
    game::InitializeExperiments(*GameState::Player, "{}");
    const auto setVariant = [](const char* variant) {
        GameState::Player->experiments->ReceiveTarnwickConfig({{"show_tiles_first_turn", variant}});
    };
    Begin(SmallBoard());
    setVariant("1");
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a dialog explains why the turn does not end";
    PressBack();
    EXPECT_TRUE(driver.IsShown("ShowTileFirstTurnLabel"));
    EXPECT_TRUE(SavedMatch().save_state().history().empty()) << "the turn has not been submitted";
    const float timeLeft = Turn().TimeRemaining;
    driver.Wait(Seconds(5));
    EXPECT_EQ(Turn().TimeRemaining, timeLeft) << "the turn's clock is paused";

    EXPECT_EQ(PlaceAllLetters(4), 4);
    EXPECT_TRUE(driver.IsShown("FTUETileHighlight"))
        << "the remaining cell is highlighted, although four letters are enough";
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_FALSE(SavedMatch().save_state().history().empty());
    EXPECT_FALSE(driver.IsShown("ShowTileFirstTurnLabel"));
    EXPECT_FALSE(driver.IsShown("FTUETileHighlight"));
}

TEST_F(GameboardTest, EachClueHasAnArrowToItsWord) {
    auto state = game::test::MakeBoard(
        4, 5, {{"car", {0, 1}}, {"ape", {1, 0}, true}, {"tea", {2, 2}}, {"at", {2, 4}, true}}, game::ComputerPlayerId);
    for (auto& word : *state.mutable_hints()) word.set_hint(word.answer());
    Begin(state);
    EXPECT_EQ(Read("Tile_0_0/SplitHintTop"), "CAR") << "the upper clue belongs to the word that runs right";
    EXPECT_EQ(Read("Tile_0_0/SplitHintBottom"), "APE");
    EXPECT_FALSE(driver.IsShown("CheatLabel")) << "no answer letters are shown";
    for (const auto& [cell, isDown] : {std::pair("Tile_2_1", false), {"Tile_1_4", true}}) {
        EXPECT_EQ(driver.IsShown(fmt::format("{}/ArrowDown", cell)), isDown);
        EXPECT_EQ(driver.IsShown(fmt::format("{}/ArrowRight", cell)), !isDown);
    }
}

TEST_F(GameboardTest, ACuratedBoardKeepsItsFirstTray) {
    auto state = SmallBoard();
    state.set_is_curated(true);
    const std::string letters[] = {"n", "e", "c", "a", "r"};
    DealTray(state, *game::FindPlayer(state, game::test::me), letters);
    Begin(state);
    std::vector<std::string> shown;
    for (const auto& letter : Letters().LettersIn(LetterPlace::Tray)) shown.push_back(letter->Letter());
    EXPECT_EQ(shown, std::vector<std::string>(std::begin(letters), std::end(letters)));
}

TEST_F(GameboardTest, AMiniMatchContinuesUntilAllLettersAreCorrect) {
    Begin(game::test::MakeBoard(1, 5, {{"heart", {0, 0}}}, game::ComputerPlayerId), "Mini");
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen()) << "a dialog explains the mini match";
    driver.Back();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("TickingState")) << "a mini match has no time limit";
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto* wrong = *std::ranges::find_if(
        Tiles(), [&](const auto* tile) { return tile->IsLetterCell() && !tile->IsAnswer(letter->Letter()); });
    driver.Drag(letter->node->Name(), TileName(wrong->Cell()));
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_EQ(letter->place.kind, LetterPlace::Tray);
    EXPECT_TRUE(SavedMatch().save_state().history().empty()) << "no opponent takes a turn";

    EXPECT_EQ(PlaceAllLetters(), 5);
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_EQ(game::FindPlayer(SavedMatch().save_state(), game::test::me)->score(), 5);
    const auto saved = *LocalTurnState::GetSavePath(board->Model().Match());
    const int coins = CoinsHeld();
    driver.Tap("MiniMatchResult/GreenButton");
    ContinueToNextTurn();
    EXPECT_EQ(CoinsHeld(), coins + 10) << "the button pays the coins that it shows";
    EXPECT_NE(board->Model().Match().UniqueId, "m1") << "a new match has begun";
    EXPECT_EQ(game::GetCounterValue(*GameState::Player, "MiniMatchesCompleted"), 1);
    EXPECT_FALSE(std::filesystem::exists(saved));
}

TEST_F(GameboardTest, TheTimerShowsHowTheTurnEnded) {
    const struct {
        const char* shown;
        bool isSubmitted;
    } cases[] = {{"TurnDoneState", true}, {"TimesUpState", false}};
    Begin(SmallBoard());
    WrapErrors(AlertDialog::Display("", ""));
    engine->Step();
    const float timeLeft = Turn().TimeRemaining;
    driver.Wait(Seconds(3));
    EXPECT_EQ(Turn().TimeRemaining, timeLeft) << "the turn's clock is paused while a dialog is open";
    ServiceLocator::UI->CloseAllDialogs();
    driver.Wait(Seconds(.5));
    for (const auto& c : cases) {
        EXPECT_TRUE(driver.IsShown("TickingState"));
        if (c.isSubmitted)
            Pass();
        else
            RunOutOfTime();
        driver.Wait(Seconds(.2));
        EXPECT_TRUE(driver.IsShown(c.shown)) << c.shown;
        EXPECT_FALSE(driver.IsShown("TickingState"));
        ContinueToNextTurn();
    }
}

TEST_F(GameboardTest, FastForwardIsRememberedOnTheDevice) {
    Begin(SmallBoard());
    const auto getFastForward = [] { return Devices::Get().store.preferences.GetInt("FastForwardEnabled"); };
    const auto tapImmediately =
        [&](const char* name) { // taps at once, since a turn without letters is shown only briefly
            ASSERT_TRUE(driver.IsShown(name));
            platform::PointerEvent click;
            driver.Find(name)->GetBelow<platform::Button>()->OnPointerClick(click);
        };
    Pass();
    driver.Wait(Seconds(.1));
    tapImmediately("FastForwardOffButton");
    EXPECT_EQ(getFastForward(), 1);
    ContinueToNextTurn();
    Pass();
    driver.Wait(Seconds(.1));
    ASSERT_TRUE(Part<TurnPace>().IsSpedUp());
    for (int i = 0; i < 600 && Part<TurnPace>().IsSpedUp(); ++i) engine->Step();
    EXPECT_FALSE(Part<TurnPace>().IsSpedUp()) << "the opponent's turn is shown at normal speed";
    for (int i = 0; i < 600 && !driver.IsShown("FastForwardOnButton"); ++i) engine->Step();
    tapImmediately("FastForwardOnButton");
    EXPECT_EQ(getFastForward(), 0);
}

TEST_F(GameboardTest, ATapSkipsTheCurrentAnimation) {
    auto state = game::test::MakeBoard(
        5, 5, {{"at", {0, 0}}, {"no", {1, 0}}, {"i", {2, 0}}, {"jelly", {3, 0}}, {"fuzzy", {4, 0}}},
        game::ComputerPlayerId);
    game::test::Deal(state, game::test::me, "atnoi");
    Begin(state);
    ASSERT_EQ(PlaceAllLetters(), 5);
    driver.Tap("SubmitButton");
    for (int taps = 0; taps < 2; ++taps) {
        driver.Wait(Seconds(.3));
        driver.Tap("ClickCatch");
    }
    driver.Wait(Seconds(.6)); // without the taps, the animations would take more than two seconds
    EXPECT_NE(board->Model().Phase(), MatchPhase::Scoring);
}

TEST_F(GameboardTest, EachDirectRevealRaisesThePriceOfTheNext) {
    EXPECT_FALSE(game::FeatureHooks::GetDirectRevealCost(10)) << "no board is open";
    Begin(SmallBoard());
    EXPECT_EQ(game::FeatureHooks::GetDirectRevealCost(10), 10);
    Turn().RevealedLetters = {{"A", 0, 0, true}, {"B", 0, 1, false}, {"C", 1, 0, true}};
    EXPECT_EQ(game::FeatureHooks::GetDirectRevealCost(10), 20);
}

TEST_F(GameboardTest, TheDropTargetIsHighlightedDuringADrag) {
    Begin(SmallBoard());
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto screenPositionOf = [](const platform::Node& node) {
        const auto at = node.WorldPosition();
        return platform::Engine::Get().WorldToScreen(at);
    };
    auto& input = platform::Input::Get();
    const auto start = screenPositionOf(*letter->node), cell = screenPositionOf(*driver.Find("Tile_0_0"));
    input.Press(0, start);
    engine->Step();
    input.Move(0, cell);
    engine->Step();
    input.Move(0, cell + cell - screenPositionOf(*letter->node));
    engine->Step();
    EXPECT_TRUE(driver.IsShown("Tile_0_0/TargetEdge"));
    input.Release(0);
    ContinueToNextTurn();
    EXPECT_FALSE(driver.IsShown("TargetEdge"));
    EXPECT_EQ(letter->place, LetterPlace::On({0, 0}));
}

TEST_F(GameboardTest, ALetterDroppedOnAnInvalidTargetReturnsAndATimeoutEndsTheTurn) {
    auto state = SmallBoard();
    game::test::Place(state, {0, 0});
    Begin(std::move(state));
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const LetterPlace slot = letter->place;
    for (const char* target : {"MyScore", "Tile_0_0"}) {
        driver.Drag(letter->node->Name(), target);
        ContinueToNextTurn();
        EXPECT_EQ(letter->place, slot) << target;
    }

    RunOutOfTime();
    ContinueToNextTurn();
    ASSERT_GE(SavedMatch().save_state().history_size(), 2); // the empty turn and the bot's reply
    EXPECT_EQ(SavedMatch().save_state().history(0).player_id(), game::test::me);
    EXPECT_EQ(SavedMatch().turn_count(), 1);
}

TEST_F(GameboardTest, FitsTheWindowAfterAResize) {
    Begin(SmallBoard());
    engine->SetScreenSize({1600, 1200});
    driver.Wait(Seconds(.1));
    const auto card = driver.Find("GameboardCard")->Size(), availableArea = driver.Find("GameboardInner")->Size();
    EXPECT_LE(card.x, availableArea.x + 1);
    EXPECT_LE(card.y, availableArea.y + 1);
    EXPECT_NEAR(card.x, card.y, 1) << "the card is square, like the grid";
}

TEST_F(GameboardTest, LettersCanBeDroppedOnTheZoomedBoard) {
    Begin(SmallBoard());
    const auto& zoom = *board->node->GetBelow<BoardZoom>();
    for (int i = 0; i < 2; ++i) driver.Tap("Tile_0_0");
    driver.Wait(Seconds(.6));
    ASSERT_NEAR(zoom.Zoom(), 2, .01);
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    driver.Drag(letter->node->Name(), "Tile_0_0");
    RunUntilIdle();
    EXPECT_EQ(letter->place, LetterPlace::On({0, 0}));
    for (int i = 0; i < 2; ++i) driver.Tap(letter->node->Name());
    driver.Wait(Seconds(.6));
    EXPECT_NEAR(zoom.Zoom(), 2, .01) << "a double tap on a placed letter zooms in";
    driver.Tap("SubmitButton");
    ContinueToNextTurn();
    EXPECT_EQ(zoom.Zoom(), 1) << "the whole board is shown after the turn";
}

TEST_F(GameboardTest, TheBoardCanBePinchedWhileALetterIsDragged) {
    Begin(SmallBoard());
    const auto& zoom = *board->node->GetBelow<BoardZoom>();
    for (int i = 0; i < 2; ++i) driver.Pinch("Tile_1_1", 1.2f);
    EXPECT_NEAR(zoom.Zoom(), 1.44, .1) << "a finger that does not move during a pinch does not count as a tap";
    const struct {
        float factor, zoom;
    } limits[] = {{3, 2}, {.2f, 1}};
    for (const auto& [factor, expected] : limits) {
        driver.Pinch("Tile_1_1", factor);
        EXPECT_EQ(zoom.Zoom(), expected);
    }

    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto middleOf = [](const Node& node) {
        return Engine::Get().WorldToScreen((node.WorldCorners()[0] + node.WorldCorners()[2]) * .5f);
    };
    Input& input = Input::Get();
    Vec2 finger = middleOf(*letter->node);
    input.Press(0, finger);
    engine->Step();
    finger = finger + Vec2{0, 100};
    input.Move(0, finger);
    engine->Step();
    driver.Pinch("Tile_1_1", 1.5f);
    EXPECT_NEAR(zoom.Zoom(), 1.5, .1);
    const Node& tile = *Part<BoardLayout>().TileAt({0, 0})->node;
    // Moves the finger in several steps until the letter is above the cell. The letter's distance from the finger
    // depends on the finger's position.
    for (int i = 0; i < 4; ++i) {
        finger = finger + middleOf(tile) - middleOf(*letter->node);
        input.Move(0, finger);
        engine->Step();
    }
    input.Release(0);
    RunUntilIdle();
    EXPECT_EQ(letter->place, LetterPlace::On({0, 0}));

    const float before = zoom.Zoom();
    finger = middleOf(*Part<BoardLayout>().TileAt({1, 1})->node);
    for (int pointer = 0; pointer < 3; ++pointer) {
        input.Press(pointer, finger);
        engine->Step();
    }
    input.Move(2, finger + Vec2{0, 200});
    engine->Step();
    EXPECT_EQ(zoom.Zoom(), before) << "a third finger has no effect";
    for (int pointer = 0; pointer < 3; ++pointer) input.Release(pointer);
}

TEST_F(GameboardTest, AMouseDropsALetterAtItsPointer) {
    Begin(SmallBoard());
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto middleOf = [](const Node& node) {
        return Engine::Get().WorldToScreen((node.WorldCorners()[0] + node.WorldCorners()[2]) * .5f);
    };
    Input& input = Input::Get();
    input.Press(WindowLoop::mouse, middleOf(*letter->node));
    engine->Step();
    for (int i = 0; i < 3; ++i) {
        input.Move(WindowLoop::mouse, middleOf(*Part<BoardLayout>().TileAt({0, 0})->node));
        engine->Step();
    }
    input.Release(WindowLoop::mouse);
    RunUntilIdle();
    EXPECT_EQ(letter->place, LetterPlace::On({0, 0}));
}

TEST_F(GameboardTest, AnExperimentGivesTheFirstBotANameAndAPicture) {
    (*GameState::Player->record.mutable_experiment_overrides())["bots_in_tutorial_match"] = 1;
    for (const int matches : {1, 3}) {
        game::SetCounter(*GameState::Player, "MatchesStarted", matches);
        const auto match = PracticeStarter::Begin("Easy", "test");
        RunUntilIdle();
        EXPECT_EQ(match.Result()->OpponentName, matches == 1 ? "Ben S." : "");
        EXPECT_EQ(match.Result()->OpponentIcon, matches == 1 ? "Bear" : "");
        EXPECT_TRUE(Contains(RecentLevels(), match.Result()->Level)) << "the level is recorded as recently played";
    }
}

TEST_F(GameboardTest, EveryCuratedBoardExists) {
    auto& experiments = *GameState::Player->record.mutable_experiment_overrides();
    experiments["french_curated_boards_01"] = 1;
    const struct {
        const char *locale, *difficulty;
        int variant;
    } boardSets[] = {{"en-US", "Easy", 1}, {"en-US", "Medium", 2}, {"en-US", "Hard", 3}, {"fr", "Hard", 3}};
    for (const auto& boardSet : boardSets)
        for (int played = 0; played < 3; ++played) {
            SCOPED_TRACE(fmt::format("{} {} {}", boardSet.locale, boardSet.difficulty, played));
            ServiceLocator::Preferences->SetLocale(boardSet.locale);
            experiments["curated_level_ftue_01"] = boardSet.variant;
            game::SetCounter(*GameState::Player, std::string(boardSet.difficulty) + "MatchesStarted", played);
            const auto state = ServiceLocator::LevelTemplates->CreateGameFromBakedLevel(
                game::GetNextFtueBoard(*GameState::Player, boardSet.difficulty),
                {.player = game::test::me, .difficulty = boardSet.difficulty});
            ASSERT_TRUE(state);
            EXPECT_TRUE(game::CheckLetters(*state));
            for (const auto& hint : state->hints()) EXPECT_NE(hint.hint(), "NOT FOUND") << hint.answer();
        }
}

TEST_F(GameboardTest, AnExperimentBeginsWithAMiniMatch) {
    auto& experiments = *GameState::Player->record.mutable_experiment_overrides();
    experiments["mini_ftue_board"] = experiments["curated_level_ftue_01"] = 1;
    const auto match = PracticeStarter::Begin(PracticeStarter::ChosenDifficulty(), "test");
    RunUntilIdle();
    ASSERT_TRUE(match.Result());
    EXPECT_EQ(match.Result()->Difficulty, "Mini");
    EXPECT_EQ(game::BoardGrid(*match.Result()->Board->State()).CountOpen(), game::TraySize);
}

TEST_F(GameboardTest, TheTurnIntroRestartsWhenThePlayerReturns) {
    Begin(SmallBoard());
    Turn().HasSeenTurnIntro = false;
    board->StartGameLoop();
    RunUntilIdle();
    ASSERT_TRUE(driver.IsShown("StartTurnSplash"));
    board->ExitMatchView();
    board->StartGameLoop();
    driver.Wait(Seconds(2));
    EXPECT_TRUE(driver.IsShown("StartMatchSplash"));
    EXPECT_FALSE(driver.IsShown("StartTurnSplash"));
    ContinueToNextTurn();
    EXPECT_FALSE(driver.IsShown("BoardCover"));
}

TEST_F(GameboardTest, TrashedLettersReturnToTheBagAfterTheTurn) {
    auto state = SmallBoard();
    game::test::Deal(state, game::test::me, "carpn");
    Begin(std::move(state));
    const int bag = board->Model().State().remaining_letters_size();
    for (const char* letter : {"Letter_c", "Letter_a", "Letter_r"}) {
        driver.Drag(letter, "TrashCan");
        ContinueToNextTurn();
    }
    Tap("TrashCan");
    for (const char* cell : {"Tile_1_1", "Tile_0_0"}) { // the second drag fails if the trash still covers the letter
        driver.Drag("Letter_c", cell);
        ContinueToNextTurn();
    }
    EXPECT_EQ(Letters().LettersIn(LetterPlace::Tile).size(), 1);
    Open();
    EXPECT_EQ(Letters().LettersIn(LetterPlace::Trash).size(), 2)
        << "letters stay in the trash when the match is reopened";
    Tap("TrashCan");
    EXPECT_TRUE(driver.IsShown("TrashCanContainer")) << "the trash opens again";
    PressBack();
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(.1));
    EXPECT_EQ(board->Model().State().remaining_letters_size(), bag + 2);
    EXPECT_EQ(game::CountHeldLetters(*game::FindPlayer(board->Model().State(), game::test::me)), 2);
}

TEST_F(GameboardTest, TheBotRepliesAfterTheMatchIsReopened) {
    Begin(SmallBoard());
    Pass();
    driver.Wait(Seconds(.1));
    EXPECT_EQ(SavedMatch().save_state().history_size(), 1);
    board->ExitMatchView();
    ContinueToNextTurn();

    Open();
    EXPECT_EQ(SavedMatch().save_state().history_size(), 2);
    EXPECT_TRUE(Part<BoardButtons>().AcceptsTouches());
}

TEST_F(GameboardTest, LeavingDuringAnAnimationKeepsTheBoardConsistent) {
    const auto expectBoardAsStored = [&] {
        const game::BoardGrid grid(SavedMatch().save_state());
        for (const auto* tile : Tiles())
            if (tile->IsLetterCell())
                EXPECT_EQ(tile->IsSolved(), grid.Find(tile->Cell())->isFilled) << TileName(tile->Cell());
        for (const auto& [name, id] : {std::pair("MyScore", game::test::me), {"TheirScore", game::ComputerPlayerId}})
            EXPECT_EQ(driver.Find(name)->Get<Text>()->GetText(),
                      std::to_string(game::FindPlayer(SavedMatch().save_state(), id)->score()))
                << name;
    };
    const LogRecorder log;
    const auto placeWrongly = [&](const QuibbletsPlaceableLetter& letter) {
        for (const auto* tile : Tiles())
            if (tile->IsLetterCell() && !tile->AttachedLetter() && !tile->IsAnswer(letter.Letter()))
                return driver.Drag(letter.node->Name(), TileName(tile->Cell()));
    };
    for (const double delay : {.2, .5, .8, 1., 2., 3., 4., 5., 6., 7., 8., 9.}) {
        SCOPED_TRACE(delay);
        Begin(game::test::MakeBoard(5, 5,
                                    {{"heart", {0, 0}}, {"house", {0, 0}, true}, {"users", {2, 0}}, {"essay", {4, 0}}},
                                    game::ComputerPlayerId));
        const auto letters = Letters().LettersIn(LetterPlace::Tray);
        for (int i = 0; i < 2; ++i) placeWrongly(*letters[i]);
        EXPECT_GT(PlaceAllLetters(), 0);
        driver.Tap("SubmitButton");
        driver.Wait(Seconds(delay));
        board->ExitMatchView();
        board->StartGameLoop(); // continues the match on the same board, without building it anew
        ContinueToNextTurn();
        expectBoardAsStored();
    }
    EXPECT_EQ(log.Count("Uncaught error"), 0);
}

TEST_F(GameboardTest, WrongLettersAreReportedUntilTheBotsTurnIsScored) {
    Begin(game::test::MakeBoard(1, 5, {{"heart", {0, 0}}}, game::ComputerPlayerId));
    const auto letter = Letters().LettersIn(LetterPlace::Tray).front();
    const auto* wrong = *std::ranges::find_if(
        Tiles(), [&](const auto* tile) { return tile->IsLetterCell() && !tile->IsAnswer(letter->Letter()); });
    driver.Drag(letter->node->Name(), TileName(wrong->Cell()));
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(.5));
    driver.Back(); // declines the offer to take back the wrong letter
    const auto readReason = [&] {
        const auto* label = driver.Find("ReasonLabels[0]");
        return label ? label->Get<Text>()->GetText() : "";
    };
    const std::string expected = Loc::alize(game::General, "turn_reason_wrong", {{"letters", "1"}});
    for (const double wait : {.3, 1.}) { // first while the letter flies back, then during the bot's turn
        driver.Wait(Seconds(wait));
        EXPECT_EQ(readReason(), expected);
    }
    ContinueToNextTurn();
    EXPECT_NE(readReason(), expected);
}

TEST_F(GameboardTest, TheClockRestartsWhenAllPausesHaveEnded) {
    Begin(SmallBoard());
    auto firstPause = Part<MatchTimer>().PauseClock(), secondPause = firstPause;
    for (auto* hold : {&firstPause, &secondPause}) {
        const float timeLeft = Turn().TimeRemaining;
        driver.Wait(Seconds(5));
        EXPECT_EQ(Turn().TimeRemaining, timeLeft);
        *hold = nullptr;
    }
    const float timeLeft = Turn().TimeRemaining;
    driver.Wait(Seconds(5));
    EXPECT_NEAR(Turn().TimeRemaining, timeLeft - 5, .1);
}

/// Runs each command immediately, but reports the result of the first saved turn only after `saveAllowed` is resolved.
struct DelayedSimulation : TestSimulation {
    std::shared_ptr<ISimulationManager> originalManager = ServiceLocator::SimulationManager;
    Promise<> saveAllowed;
    bool wasFirstDelayed = false;

    Task<game::PlayerCommandResult> EnqueueCommand(game::PlayerCommand command) override {
        const bool isFirstTurn = command.has_update_practice_match() && !std::exchange(wasFirstDelayed, true);
        auto result = co_await originalManager->EnqueueCommand(std::move(command));
        if (isFirstTurn) co_await saveAllowed;
        co_return result;
    }
    Task<std::vector<game::PlayerCommandResult>> EnqueueCommands(std::vector<game::PlayerCommand> commands) override {
        return originalManager->EnqueueCommands(std::move(commands));
    }
    void Update() override { originalManager->Update(); }
};

TEST_F(GameboardTest, ATurnSavedLateDoesNotAffectTheNextMatch) {
    Begin(SmallBoard());
    const int sent = PlaceAllLetters();
    const auto simulation = std::make_shared<DelayedSimulation>();
    ServiceLocator::SimulationManager = simulation;
    driver.Tap("SubmitButton");
    driver.Wait(Seconds(.2));
    board->ExitMatchView();

    matchId = "m2";
    Begin(SmallBoard());
    const int placed = PlaceAllLetters(2);
    simulation->saveAllowed.Resolve();
    ContinueToNextTurn();
    EXPECT_EQ(board->Model().Match().UniqueId, "m2");
    Open();
    EXPECT_EQ(Letters().LettersIn(LetterPlace::Tile).size(), placed) << "the placed letters are still in their cells";
    const auto& first = GameState::Player->record.practice_matches().at("m1").save_state();
    ASSERT_EQ(first.history_size(), 1);
    EXPECT_EQ(first.history(0).letters_placed_size(), sent);
    EXPECT_EQ(GameState::Player->record.turns_completed(), 1);
}

struct ManualOpponent : Opponent {
    Promise<> turnTaken;
    bool PlaysIn(const Match& match) const override { return !match.IsPractice; }
    Task<void> TakeTurn() override {
        co_await turnTaken;
        Match match = Model().Match();
        match.ActivePlayer = game::test::me;
        Model().SetMatch(match, Model().State());
    }
    static void Describe(Description&) {}
};

TEST_F(GameboardTest, TheBackButtonWorksDuringAHumanOpponentsTurn) {
    Begin(SmallBoard());
    auto& other = board->node->Add<ManualOpponent>();
    Match match = board->Model().Match();
    match.IsPractice = false;
    match.ActivePlayer = game::ComputerPlayerId;
    board->RenderGameboard(match, board->Model().State());
    board->StartGameLoop();
    RunUntilIdle();
    EXPECT_EQ(board->Model().Phase(), MatchPhase::OpponentTurn);
    EXPECT_TRUE(Part<BoardButtons>().AcceptsTouches());
    other.turnTaken.Resolve();
    ContinueToNextTurn();
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Playing);
}

TEST_F(GameboardTest, TheScoreIsShownWordByWord) {
    struct ShownTurn {
        std::set<std::string> raisedCells; // cells raised above the darkened board
        int finalScore = 0;
    };
    const auto playTurn = [&] {
        ShownTurn shown;
        driver.Tap("SubmitButton");
        const auto& scrim = *board->node->Find("WordCompleteScrim");
        for (int frame = 0; frame < 2000 && board->Model().Phase() != MatchPhase::OpponentTurn; ++frame) {
            engine->Step();
            if (!scrim.IsActive()) continue;
            for (const auto* tile : Tiles())
                if (tile->node->SiblingIndex() > scrim.SiblingIndex()) shown.raisedCells.insert(tile->node->Name());
        }
        driver.Wait(Seconds(1)); // the last points arrive only after the bot's turn has begun
        shown.finalScore = std::atoi(board->node->Find("MyScore")->Get<Text>()->GetText().c_str());
        EXPECT_FALSE(scrim.IsActive());
        return shown;
    };
    for (const char* variant : {"0", "1"}) { // without and with the experiment
        SCOPED_TRACE(variant);
        matchId = fmt::format("told{}", variant);
        auto state = game::test::MakeBoard(3, 4, {{"car", {0, 0}}, {"ape", {0, 1}, true}, {"e", {2, 3}}},
                                           game::ComputerPlayerId);
        game::test::AddMultiplier(state, {0, 2}, 2);
        game::test::AddBonus(state, {1, 1}, 5);
        const std::string letters[] = {"c", "a", "r", "p", "e"};
        state.set_is_curated(true);
        DealTray(state, *game::FindPlayer(state, game::test::me), letters);
        game::InitializeExperiments(*GameState::Player, "{}");
        GameState::Player->experiments->ReceiveTarnwickConfig({{"end_turn_sequence_01", variant}});
        Begin(std::move(state));
        EXPECT_EQ(PlaceAllLetters(), 5);
        const ShownTurn shown = playTurn();
        for (const char* cell : {"Tile_0_0", "Tile_0_-1", "Tile_2_1", "Tile_-1_1"})
            EXPECT_TRUE(shown.raisedCells.contains(cell)) << cell << " belongs to a completed word or its clue";
        EXPECT_EQ(shown.finalScore, 2 * (5 + 3 + 3) + 5 + 5);
        auto& line = Part<TurnLine>();
        line.Begin(game::test::me);
        for (const auto kind : {game::TurnReason::Letters, game::TurnReason::Word, game::TurnReason::Multiplier,
                                game::TurnReason::Bonus, game::TurnReason::Perfect, game::TurnReason::Wheel})
            line.AddReason({.kind = kind, .points = 1});
        EXPECT_EQ(Read("TurnSum"), "6") << "the sum includes reasons that do not fit on the line";
        board->OnBackClicked();
        RunUntilIdle();
        CloseOpenDialogs(); // closes the announcement of missions
    }
}

} // namespace client
