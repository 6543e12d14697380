#pragma once

#include "app/ViewEventBus.h"
#include "game/GameTest.h"
#include "lobby/home/LobbyScene.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/practice/PracticeCommands.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/TestBoard.h"
#include "state/ISimulationManager.h"

namespace client {

using namespace platform;
using game::Cell;

/// Plays a match on the board of the running game, by touch.
class BoardTest : public RunningGameTest {
protected:
    /// If `isMe` is true, the player gets the id that the test boards use. Otherwise, the player keeps the saved id.
    explicit BoardTest(bool isMe = true) {
        if (isMe) GameState::Player->record.set_id(game::test::me);
        game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99); // prevents the prize wheel after a match
        // Skips the boards for new players, which have rules of their own.
        (*GameState::Player->record.mutable_experiment_overrides())["curated_level_ftue_01"] = 0;
    }

    /// Runs until the game is idle. Declines an open offer of help, and starts the player's turn if its start button is
    /// shown.
    void ContinueToNextTurn() {
        RunUntilIdle();
        if (driver.IsShown("HelpOfferDialog")) {
            driver.Back();
            RunUntilIdle();
        }
        if (!driver.IsShown("StartGameBtn")) return;
        driver.Tap("StartGameBtn");
        RunUntilIdle();
    }

    void Begin(game::QuibbletGameState state, const std::string& difficulty = "Easy") {
        state.set_difficulty(difficulty);
        WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand(
            {.board = std::move(state), .id = matchId, .difficulty = difficulty, .source = "test"})));
        ContinueToNextTurn();
        Open();
    }
    /// Opens the match from the home screen, or reloads it on the open board.
    void Open() {
        auto& scene = dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene());
        if (scene.IsAtHome()) {
            WrapErrors(scene.OpenMatch(matchId));
            engine->Step();
            board = *scene.node->GetBelow<QuibbletsGameboard>();
        } else {
            board->RenderGameboard(ToMatch(SavedMatch(), GameState::Player->record.id()), SavedMatch().save_state());
            board->StartGameLoop();
        }
        ContinueToNextTurn();
    }

    const game::PracticeMatch& SavedMatch() const { return GameState::Player->record.practice_matches().at(matchId); }
    template <class T> T& Part() const { return *board->node->Get<T>(); }
    LocalTurnState& Turn() const { return board->Model().Turn(); }
    TurnLetters& Letters() const { return Part<TurnLetters>(); }
    const std::vector<QuibbletsGameTile*>& Tiles() const { return Part<BoardLayout>().Tiles(); }
    std::string TileName(Cell cell) const { return fmt::format("Tile_{}_{}", cell.row, cell.col); }
    /// Places up to `maxLetters` letters of the tray, each on an open cell where it is right. Returns the number of
    /// letters placed.
    int PlaceAllLetters(int maxLetters = game::TraySize) {
        int placed = 0;
        for (const auto& letter : Letters().LettersIn(LetterPlace::Tray) | std::views::take(maxLetters))
            for (const auto* tile : Tiles()) {
                if (!tile->IsLetterCell() || tile->IsSolved() || tile->AttachedLetter() ||
                    !tile->IsAnswer(letter->Letter()))
                    continue;
                driver.Drag(letter->node->Name(), TileName(tile->Cell()));
                RunUntilIdle();
                placed += letter->place == LetterPlace::On(tile->Cell());
                break;
            }
        return placed;
    }

    /// Submits a turn without placing a letter.
    void Pass() {
        driver.Tap("SubmitButton");
        driver.Tap("ConfirmDialog/GreenButton");
    }

    /// Waits until the turn's time has run out, and declines the offer of more time.
    void RunOutOfTime() {
        driver.Wait(Seconds(Turn().TimeRemaining + .2));
        EXPECT_TRUE(driver.IsShown("HelpOfferDialog"));
        EXPECT_EQ(driver.Find("TimeRemainingLabel")->Scale().x, 1)
            << "the label is not animated: an endless animation would drain the battery";
        driver.Back();
    }

    std::string matchId = "m1";
    Ref<QuibbletsGameboard> board;
};

} // namespace client
