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

/// A match on the board of the running game, played by a finger.
class BoardTest : public RunningGameTest {
protected:
    /// Boards made by hand know the player as `me`; one who is saved and loaded again keeps his own id.
    explicit BoardTest(bool isMe = true) {
        if (isMe) GameState::Player->record.set_id(game::test::me);
        game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99); // no wheel comes after his matches
        // He is past the boards for newcomers, which have rules of their own.
        (*GameState::Player->record.mutable_experiment_overrides())["curated_level_ftue_01"] = 0;
    }

    /// Runs until nothing moves any more; a turn that waits for the player is started. He wants nothing that is
    /// offered.
    void Settle() {
        ComeToRest();
        if (driver.IsShown("HelpOfferDialog")) {
            driver.Back();
            ComeToRest();
        }
        if (!driver.IsShown("StartGameBtn")) return;
        driver.Tap("StartGameBtn");
        ComeToRest();
    }

    void Begin(game::QuibbletGameState state, const std::string& difficulty = "Easy") {
        state.set_difficulty(difficulty);
        WrapErrors(Enqueue(game::CreateBeginPracticeMatchCommand(
            {.board = std::move(state), .id = matchId, .difficulty = difficulty, .source = "test"})));
        Settle();
        Open();
    }
    /// From home, or over whatever the board shows.
    void Open() {
        auto& scene = dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene());
        if (scene.IsAtHome()) {
            WrapErrors(scene.OpenMatch(matchId));
            engine->Step();
            board = *scene.node->GetBelow<QuibbletsGameboard>();
        } else {
            board->RenderGameboard(ToMatch(Record(), GameState::Player->record.id()), Record().save_state());
            board->StartGameLoop();
        }
        Settle();
    }

    const game::PracticeMatch& Record() const { return GameState::Player->record.practice_matches().at(matchId); }
    template <class T> T& Part() const { return *board->node->Get<T>(); }
    LocalTurnState& Turn() const { return board->Played().Turn(); }
    TurnLetters& Letters() const { return Part<TurnLetters>(); }
    const std::vector<QuibbletsGameTile*>& Tiles() const { return Part<BoardLayout>().Tiles(); }
    std::string NameOf(Cell cell) const { return fmt::format("Tile_{}_{}", cell.row, cell.col); }
    /// Puts each letter of the tray on a cell that waits for it. How many found one.
    int PlaceAll(int most = game::TraySize) {
        int placed = 0;
        for (const auto& letter : Letters().On(LetterPlace::Tray) | std::views::take(most))
            for (const auto* tile : Tiles()) {
                if (!tile->IsLetterCell() || tile->IsSolved() || tile->AttachedLetter() ||
                    !tile->IsAnswer(letter->Letter()))
                    continue;
                driver.Drag(letter->node->Name(), NameOf(tile->Cell()));
                ComeToRest();
                placed += letter->place == LetterPlace::On(tile->Cell());
                break;
            }
        return placed;
    }

    /// He is done without a letter placed.
    void Pass() {
        driver.Tap("SubmitButton");
        driver.Tap("ConfirmDialog/GreenButton");
    }

    /// More is offered, and he wants none.
    void RunOutOfTime() {
        driver.Wait(Seconds(Turn().TimeRemaining + .2));
        EXPECT_TRUE(driver.IsShown("HelpOfferDialog"));
        EXPECT_EQ(driver.Find("TimeRemainingLabel")->Scale().x, 1) << "what moves without end takes power for hours";
        driver.Back();
    }

    std::string matchId = "m1";
    Ref<QuibbletsGameboard> board;
};

} // namespace client
