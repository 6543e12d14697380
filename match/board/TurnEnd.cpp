#include "match/board/TurnEnd.h"

#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchStore.h"
#include "match/board/MatchTimer.h"
#include "match/board/PracticeOpponent.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameboard.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnLoop.h"
#include "match/board/TurnRecords.h"
#include "match/board/TurnShow.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"

namespace client {

using namespace platform;

namespace {

/// The player's letters, as the rules see them and as they lie on the board.
struct Submitted {
    std::vector<Ref<QuibbletsPlaceableLetter>> views; // those on the board
    std::vector<game::Placement> placements;          // in the same order
    game::TrayAfterTurn tray;
};

Submitted Collect(const TurnLetters& letters) {
    Submitted submitted;
    for (const auto& letter : letters.All()) {
        switch (letter->place.kind) {
        case LetterPlace::Tile:
            submitted.views.push_back(letter);
            submitted.placements.push_back({letter->Letter(), letter->place.cell});
            break;
        case LetterPlace::Trash: submitted.tray.trashed.push_back(letter->Letter()); break;
        default:
            auto& slot = submitted.tray.kept.emplace_back();
            slot.set_letter(letter->Letter());
            slot.set_slot_index(letter->place.slot);
        }
    }
    return submitted;
}

bool HadHelp(const LocalTurnState& turn) {
    return turn.HasUsedReveal || turn.HasUsedSuperSwap || turn.HasUsedSwap || turn.HasUsedTimeExtend ||
           !turn.RevealedLetters.empty();
}

} // namespace

Task<void> TurnEnd::SubmitTurn() {
    auto& board = Board();
    if (!board.IsMyTurn() || !board.InputEnabled()) co_return;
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

Task<void> TurnEnd::BeginScoringSequence() {
    auto& board = Board();
    const int run = board.Run();
    const std::int64_t me = board.MyPlayerId();
    auto submitted = Collect(Part<TurnLetters>());
    auto state = board.State();
    auto scored = ScoreTurn(state, me, submitted.placements);
    *scored.turn.mutable_turn_finished_on() = game::ToTimestamp(GameTime::Now());
    scored.turn.set_description(GenerateMoveDescription(scored.turn, me));
    for (const int index : scored.wrong) submitted.tray.returned.push_back(submitted.placements[index].letter);
    const auto slots = ApplyTurn(state, scored, submitted.tray);
    game::ValidateAndFixLetters(state, me);
    const bool isOver = IsMatchOver(state, me, board.IsStealingAllowed());

    // Stored before it is shown: whoever quits now finds the computer's answer, not the old turn.
    auto& store = Part<MatchStore>();
    if (isOver)
        co_await store.Complete(std::move(state));
    else
        co_await store.SaveGameState(std::move(state), false);
    if (!node) co_return;
    const bool hadHelp = HadHelp(board.Turn());
    board.BeginFreshTurn(true);
    auto& records = Part<TurnRecords>();
    records.LogTurnTaken(scored);
    if (board.Run() != run) co_return;

    std::vector<Ref<QuibbletsPlaceableLetter>> right;
    std::vector<TurnShow::Returned> wrong;
    for (const int index : scored.right) right.push_back(submitted.views[index]);
    for (size_t i = 0; i < scored.wrong.size(); ++i)
        if (slots[i] >= 0) wrong.push_back({submitted.views[scored.wrong[i]], slots[i]});
    co_await Part<TurnShow>().DisplayPlayerTurnSequence(scored, std::move(right), std::move(wrong));
    if (!node) co_return;
    records.LogTurnCompleted(scored, int(submitted.tray.trashed.size()), hadHelp);
    if (isOver) records.LogMatchCompletion();
    if (board.Run() != run) co_return;
    if (isOver)
        Part<TurnLoop>().ShowMatchOverState();
    else if (!Part<TurnLoop>().IsSuppressed())
        co_await Part<PracticeOpponent>().TakePracticeTurn();
}

} // namespace client
