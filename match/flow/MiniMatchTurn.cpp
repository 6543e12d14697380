#include "match/flow/MiniMatchTurn.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/board/TurnLetters.h"
#include "match/practice/MiniMatchOverlay.h"
#include "match/presentation/SubmittedLetters.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/turn/MatchStore.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

void MiniMatchTurn::Describe(platform::Description& d) { d.Bind<&MiniMatchTurn::MiniMatchResult>(); }

Task<bool> MiniMatchTurn::SubmitMiniMatchTurn() {
    const std::int64_t me = Model().MyPlayerId();
    auto& letters = Part<TurnLetters>();
    letters.DisableLetterTray();

    SubmittedLetters submitted(letters);
    auto state = Model().State();
    auto scored = ScoreTurn(state, me, submitted.placements, {.wordsEarnPoints = false});
    // In a mini match, each correct letter earns one point, and there are no bonuses.
    scored.turn.clear_modifiers();
    scored.turn.set_total_score(int(scored.correctIndices.size()));
    submitted.AddReturned(scored.wrongIndices);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    // Removes the turn from the history. Otherwise the game would wait for a reply, but a mini match has no opponent.
    state.mutable_history()->RemoveLast();
    game::FindPlayer(state, me)->clear_last_turn();
    co_await StoreState(std::move(state));

    auto& animation = Part<TurnScoreAnimation>();
    co_await animation.ShowLetters(submitted.Views(scored.correctIndices), true);
    co_await animation.ReturnLetters(submitted.ViewsWithSlots(scored.wrongIndices, slots));
    letters.Save();
    if (letters.AllLetters().empty()) co_return true;
    ++miniMatchMistakesMade;
    co_return false;
}

DetachedTask<void> MiniMatchTurn::StoreState(game::QuibbletGameState state) {
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    if (node) Model().BeginFreshTurn(true);
}

bool MiniMatchTurn::CloseResult() {
    if (!MiniMatchResult->node->IsActive()) return false;
    MiniMatchResult->OnClaimClicked();
    return true;
}

Task<bool> MiniMatchTurn::HandleMiniMatchOver() {
    Stats::Count(StatsAction::ftue_3x3_completed,
                 {{StatsProp::mistakes_made, std::exchange(miniMatchMistakesMade, 0)}});
    co_await MiniMatchResult->Display();
    Stats::Count(StatsAction::ftue_3x3_congratulations);
    GameState::SetCurrentGameDifficulty(PuzzleDifficulty_Hard);
    Model().SaveLocalTurnState();
    co_return game::GetExperimentVariant(ExperimentNames::MiniFTUEBoard) != 2;
}

} // namespace client
