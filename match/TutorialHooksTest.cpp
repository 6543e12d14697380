#include "match/TutorialHooks.h"

#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "game/GameTest.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/BoardTest.h"
#include "match/flow/TurnLoop.h"
#include "tutorial/UXScriptManager.h"
#include "ui/SceneBindings.h"
#include "ui/UIManager.h"

namespace client {

class LiftedBoardTest : public GameTest {
protected:
    LiftedBoardTest() {
        Start();
        driver.Tap("PlayButton");
        driver.Tap("StartGameBtn");
        RunUntilIdle();
    }
    template <class Part> Part& Get() { return *ServiceLocator::UI->ActiveScene()->node->GetBelow<Part>(); }
    Node* HighlightLayer() { return ServiceLocator::UI->Canvases().HighlightStage.Get(); }
};

TEST_F(LiftedBoardTest, HighlightedCellsAndSlotsStayUsableAndAreRestored) {
    auto& hooks = Get<TutorialHooks>();
    auto& letters = Get<TurnLetters>();
    QuibbletsGameTile* openTile = nullptr;
    for (auto* tile : Get<BoardLayout>().Tiles())
        if (tile->IsLetterCell() && !tile->IsSolved()) openTile = tile;
    ASSERT_TRUE(openTile);
    Node &cell = *openTile->node, &slot = *Get<QuibbletLetterTray>().SlotContents[2];
    const auto positionOf = [](Node& node) {
        return std::tuple(node.Parent(), node.SiblingIndex(), std::lround(node.WorldPosition().x),
                          std::lround(node.WorldPosition().y));
    };
    const auto cellPosition = positionOf(cell), slotPosition = positionOf(slot);

    hooks.FTUEHighlightLetter(openTile->Cell());
    hooks.FTUEHighlightTraySlot(2);
    hooks.FTUEHighlightTraySlot(2); // a second call changes nothing
    for (const Node* lifted : {&cell, &slot}) EXPECT_EQ(lifted->Parent(), HighlightLayer());
    EXPECT_EQ(std::lround(cell.WorldPosition().x), std::get<2>(cellPosition));

    const auto trayLetters = letters.LettersIn(LetterPlace::Tray);
    driver.Drag(trayLetters[0]->node->Name(), cell.Name());
    EXPECT_EQ(trayLetters[0]->place.kind, LetterPlace::Tray) << "the lesson allows only the other letter to be moved";
    const auto letter = trayLetters[2];
    driver.Tap(letter->node->Name());
    driver.Tap(cell.Name());
    RunUntilIdle();
    EXPECT_EQ(letter->place, LetterPlace::On(openTile->Cell())) << "placed by taps";
    driver.Drag(letter->node->Name(), slot.Name());
    RunUntilIdle();
    EXPECT_EQ(letter->place.kind, LetterPlace::Tray);
    driver.Drag(letter->node->Name(), cell.Name());
    RunUntilIdle();
    EXPECT_EQ(letter->place, LetterPlace::On(openTile->Cell()));

    hooks.FTUEClearLetterHighlights();
    hooks.FTUEResetTrayHighlights();
    EXPECT_EQ(positionOf(cell), cellPosition);
    EXPECT_EQ(positionOf(slot), slotPosition);
    EXPECT_TRUE(trayLetters[0]->isDraggable);
}

TEST_F(LiftedBoardTest, HighlightedCellsMoveWithTheBoardAfterAResize) {
    auto& hooks = Get<TutorialHooks>();
    Node &cell = *Get<BoardLayout>().Tiles().back()->node, &slot = *Get<QuibbletLetterTray>().SlotContents[2];
    hooks.FTUEHighlightLetter(Get<BoardLayout>().Tiles().back()->Cell());
    hooks.FTUEHighlightTraySlot(2);
    engine->SetScreenSize({2048, 2732});
    for (int frame = 0; frame < 9; ++frame) engine->Step();
    const auto positionOf = [](Node& node) {
        const Vec3 place = node.WorldPosition();
        return fmt::format("{:.2f},{:.2f} {:.2f}", place.x, place.y, node.ToWorld().Scale().x * 100);
    };
    const auto liftedCell = positionOf(cell), liftedSlot = positionOf(slot);
    hooks.FTUEClearLetterHighlights();
    hooks.FTUEResetTrayHighlights();
    Get<BoardLayout>().FitToAvailableSpace();
    engine->Step();
    EXPECT_EQ(liftedCell, positionOf(cell));
    EXPECT_EQ(liftedSlot, positionOf(slot));
}

class TutorialHooksTest : public BoardTest {};

TEST_F(TutorialHooksTest, TutorialsChooseTheTrayAndTheBotsLetters) {
    Begin(
        game::test::MakeBoard(3, 3, {{"car", {0, 0}}, {"ape", {0, 1}, true}, {"nest", {2, 0}}}, game::ComputerPlayerId),
        "Medium"); // on small boards, a newcomer's bot would choose its own letters
    auto& hooks = Part<TutorialHooks>();
    WrapErrors(hooks.FTUEFillTray({"c", "r"}));
    ContinueToNextTurn();
    const auto* me = game::FindPlayer(SavedMatch().save_state(), game::test::me);
    EXPECT_EQ(TrayLetters(*me), (std::vector<std::string>{"c", "r"}));
    EXPECT_EQ(Letters().AllLetters().size(), 2);
    EXPECT_TRUE(game::CheckLetters(SavedMatch().save_state())) << "no letter is lost";

    // The bot must be able to fill these cells, since their letters are in the bag, not in the player's tray.
    hooks.FTUETakeBotTurn({{2, 0}, {2, 2}});
    ContinueToNextTurn();
    const auto& turn = *SavedMatch().save_state().history().rbegin();
    ASSERT_EQ(turn.letters_placed_size(), 2);
    EXPECT_EQ(turn.letters_placed(1).tile_col(), 2);
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Playing) << "the player has the next turn";

    hooks.FTUEEnableTurnSubmission(false);
    Open();
    EXPECT_TRUE(driver.Find("SubmitButton")->Get<Button>()->interactable)
        << "an abandoned lesson does not disable the button";
}

TEST_F(TutorialHooksTest, TheMatchContinuesWhenItsTutorialIsAborted) {
    Begin(
        game::test::MakeBoard(5, 5, {{"crane", {0, 0}}, {"aloud", {2, 0}}, {"metal", {4, 0}}}, game::ComputerPlayerId));
    int turns = 0;
    for (const auto leaveTutorial : {&UXScriptManager::LeaveLesson, &UXScriptManager::ForceCompleteCurrentScript}) {
        Part<TurnLoop>().SuppressGameLoop(true);
        Pass();
        RunUntilIdle();
        EXPECT_EQ(SavedMatch().save_state().history_size(), ++turns)
            << "the bot waits for the lesson to start its turn";
        auto& tutorials = *ServiceLocator::UXScripts;
        tutorials.BeginUXScript(game::KnownETs::CuratedFTUEPowerupStep);
        (tutorials.*leaveTutorial)();
        ContinueToNextTurn();
        EXPECT_EQ(SavedMatch().save_state().history_size(), ++turns);
        EXPECT_EQ(board->Model().Phase(), MatchPhase::Playing);
        Letters().SetLockedDropTargets({{0, 0}});
        Part<BoardButtons>().SetSubmissionAllowed(false);
        tutorials.BeginUXScript(game::KnownETs::CuratedFTUEPowerupStep);
        (tutorials.*leaveTutorial)();
        EXPECT_TRUE(Letters().LockedDropTargets().empty()) << "the letters can be placed anywhere again";
        EXPECT_TRUE(driver.Find("SubmitButton")->Get<Button>()->interactable);
    }
    ServiceLocator::UXScripts->BeginUXScript(game::KnownETs::CuratedFTUEPowerupStep);
    WrapErrors(Enqueue(game::CreateCompletePracticeMatchCommand(SavedMatch().save_state(), matchId, false, "")));
    Open();
    EXPECT_EQ(board->Model().Phase(), MatchPhase::Over);
    EXPECT_FALSE(ServiceLocator::UXScripts->IsScriptActive()) << "a lesson would cover the result";
}

TEST_F(TutorialHooksTest, CompletedWordsRaiseViewEvents) {
    Begin(game::test::MakeBoard(3, 3, {{"cat", {0, 0}}, {"ten", {0, 2}, true}}, game::ComputerPlayerId));
    std::vector<std::string> received;
    ServiceLocator::ViewEvents->On<game::HintCompletedOnBoardViewEvent>(
        *board, [&](const game::HintCompletedOnBoardViewEvent& event) { received.push_back(event.word()); });
    ServiceLocator::ViewEvents->On<game::GameboardCompletedViewEvent>(
        *board, [&](const game::GameboardCompletedViewEvent&) { received.push_back("all"); });
    const auto dragLetter = [&](const char* letter, Cell cell) {
        driver.Drag(std::string("Letter_") + letter, TileName(cell));
        ContinueToNextTurn();
    };
    dragLetter("t", {0, 0}); // the wrong cell
    dragLetter("t", {0, 2});
    dragLetter("e", {1, 2});
    EXPECT_TRUE(received.empty());
    dragLetter("n", {2, 2});
    dragLetter("c", {0, 0});
    EXPECT_EQ(received, (std::vector<std::string>{"TEN", "TEN"})) << "reported for each letter placed";
    dragLetter("a", {0, 1});
    EXPECT_EQ(received, (std::vector<std::string>{"TEN", "TEN", "CAT", "TEN", "all"}));
}

} // namespace client
