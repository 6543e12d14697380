#include "match/flow/MiniMatchTurn.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/board/TurnLetters.h"
#include "match/practice/MiniMatchOverlay.h"
#include "match/presentation/SubmittedLetters.h"
#include "match/presentation/TurnShow.h"
#include "match/QuibbletsGameboard.h"
#include "match/turn/MatchStore.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::Errand;
using platform::Task;

void MiniMatchTurn::Describe(platform::Description& d) { d.Bind<&MiniMatchTurn::MiniMatchResult>(); }

Task<void> MiniMatchTurn::SubmitMiniMatchTurn() {
    auto& board = Board();
    if (!board.IsMyTurn() || !board.InputEnabled()) co_return;
    auto& letters = Part<TurnLetters>();
    letters.DisableLetterTray();
    board.SetInputEnabled(false);
    board.SetSubmitButton(false, false);

    SubmittedLetters submitted(letters);
    auto state = board.State();
    auto scored = ScoreTurn(state, board.MyPlayerId(), submitted.placements, {.wordsScore = false});
    scored.turn.clear_modifiers(); // a point for each letter, and nothing else
    scored.turn.set_total_score(int(scored.right.size()));
    submitted.Return(scored.wrong);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    // It is no turn that anybody answers.
    state.mutable_history()->RemoveLast();
    game::FindPlayer(state, board.MyPlayerId())->clear_last_turn();
    co_await Store(std::move(state));

    auto& show = Part<TurnShow>();
    co_await show.ShowLetters(submitted.Views(scored.right), true);
    co_await show.ReturnLetters(submitted.ViewsWithSlots(scored.wrong, slots));
    board.SetInputEnabled(true);
    letters.EnableLetterTray();
    board.OnLetterMoved();
    if (letters.All().empty())
        co_await HandleMiniMatchOver();
    else
        ++miniMatchMistakesMade;
}

Errand<void> MiniMatchTurn::Store(game::QuibbletGameState state) {
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    if (node) Board().BeginFreshTurn(true);
}

Task<void> MiniMatchTurn::HandleMiniMatchOver() {
    Stats::Count(StatsAction::ftue_3x3_completed,
                 {{StatsProp::mistakes_made, std::exchange(miniMatchMistakesMade, 0)}});
    co_await MiniMatchResult->Display();
    Stats::Count(StatsAction::ftue_3x3_congratulations);
    GameState::SetCurrentGameDifficulty(PuzzleDifficulty_Hard);
    Board().SaveLocalTurnState();
    const bool playsOn = game::GetExperimentVariant(ExperimentNames::MiniFTUEBoard) != 2;
    if (const auto done = Board().OnMatchDone) done(playsOn);
}

} // namespace client
