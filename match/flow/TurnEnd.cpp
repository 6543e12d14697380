#include "match/flow/TurnEnd.h"

#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/flow/TurnLoop.h"
#include "match/guides/TileGuide.h"
#include "match/presentation/SubmittedLetters.h"
#include "match/presentation/TurnShow.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "match/waiting/PracticeOpponent.h"

namespace client {

using namespace platform;

namespace {

bool HadHelp(const LocalTurnState& turn) {
    return turn.HasUsedReveal || turn.HasUsedSuperSwap || turn.HasUsedSwap || turn.HasUsedTimeExtend ||
           !turn.RevealedLetters.empty();
}

} // namespace

Task<void> TurnEnd::SubmitTurn() {
    auto& board = Board();
    if (!board.IsMyTurn() || !board.InputEnabled()) co_return;
    if (Part<TileGuide>().HelpsWithFirstTurn()) co_return; // it stays open
    Part<TurnRecords>().LogTurnSubmitted();
    // From here on nothing moves until the turn was shown, so there is no second submission.
    Part<TurnLetters>().DisableLetterTray();
    Part<BoardLayout>().HideTurnLetters(board.Turn());
    board.SaveLocalTurnState();
    board.SuspendLocalSave();
    board.SetInputEnabled(false);
    board.SetSubmitButton(false, false);
    Part<MatchTimer>().OnEndTurn();
    Part<QuibbletLetterTray>().CloseTrashTray();
    PlayClip("TurnOverBell");
    co_await BeginScoringSequence();
}

Errand<void> TurnEnd::Store(game::QuibbletGameState state, game::ScoredTurn scored, int trashedLetters, bool isOver) {
    if (isOver)
        co_await Part<MatchStore>().Complete(std::move(state));
    else
        co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    if (!node) co_return;
    const bool hadHelp = HadHelp(Board().Turn());
    Board().BeginFreshTurn(true);
    auto& records = Part<TurnRecords>();
    records.LogTurnTaken(scored);
    records.LogTurnCompleted(scored, trashedLetters, hadHelp);
    if (isOver) records.LogMatchCompletion();
}

Task<void> TurnEnd::BeginScoringSequence() {
    auto& board = Board();
    const std::int64_t me = board.MyPlayerId();
    SubmittedLetters submitted(Part<TurnLetters>());
    auto state = board.State();
    auto scored = ScoreTurn(state, me, submitted.placements);
    *scored.turn.mutable_turn_finished_on() = game::ToTimestamp(GameTime::Now());
    scored.turn.set_description(GenerateMoveDescription(scored.turn, me));
    submitted.Return(scored.wrong);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    Part<TurnRecords>().RepairLetters(state, "player");
    const bool isOver = IsMatchOver(state, me, board.IsStealingAllowed());

    // Stored before it is shown: whoever quits now finds the computer's answer, not the old turn.
    co_await Store(std::move(state), scored, int(submitted.tray.trashed.size()), isOver);
    co_await Part<TurnShow>().DisplayPlayerTurnSequence(scored, submitted.Views(scored.right),
                                                        submitted.ViewsWithSlots(scored.wrong, slots));
    if (isOver)
        Part<TurnLoop>().ShowMatchOverState();
    else if (!Part<TurnLoop>().IsSuppressed())
        co_await Part<PracticeOpponent>().TakePracticeTurn();
}

} // namespace client
