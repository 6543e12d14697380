#include "match/board/TurnLoop.h"

#include "app/SoundManager.h"
#include "app/ViewEventBus.h"
#include "content/experiments/ExperimentManager.h"
#include "content/experiments/ExperimentNames.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchStore.h"
#include "match/board/MatchTimer.h"
#include "match/board/PracticeOpponent.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsGameboard.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnEnd.h"
#include "match/board/TurnLetters.h"
#include "match/board/TurnShow.h"
#include "match/rules/MatchEnd.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void TurnLoop::Describe(Description& d) {
    d.Bind<&TurnLoop::GameOverPanel, &TurnLoop::GameOverTitle, &TurnLoop::GameOverBody,
           &TurnLoop::OnPlayAgainClicked>();
}

Task<void> TurnLoop::Start() {
    auto& board = Board();
    const int run = board.BeginRun();
    const auto isStale = [&] { return !node || board.Run() != run; };
    const std::int64_t me = board.MyPlayerId();
    auto& letters = Part<TurnLetters>();
    GameOverPanel->SetActive(false);
    board.SetInputEnabled(false);
    board.SetSubmitButton(false, false);
    letters.Clear();
    Part<TurnShow>().Reset();
    RaiseViewEvent(game::GameLoopStartedViewEvent());

    const auto& history = board.State().history();
    const bool wasMine = !history.empty() && history.rbegin()->player_id() == me;
    if (!history.empty() && !wasMine && !board.Turn().HasSeenTurnIntro) {
        co_await Part<TurnShow>().DisplayOpponentTurnSequence(*history.rbegin());
        if (isStale()) co_return;
    }
    board.Turn().HasSeenTurnIntro = true;
    board.SaveLocalTurnState();
    if (board.PlayedMatch().IsComplete()) {
        ShowMatchOverState();
        co_return;
    }
    if (wasMine) { // the computer has not answered yet
        letters.Restore(board.Turn().LocalLetters);
        co_await Part<PracticeOpponent>().TakePracticeTurn();
        co_return;
    }

    Part<QuibbletsScoreDisplay>().SyncScore();
    letters.Restore(board.Turn().LocalLetters);
    Part<BoardLayout>().RevealTurnLetters(board.Turn());
    co_await PopulateMyTrayIfNecessary();
    if (isStale()) co_return;
    board.SetInputEnabled(true);
    Part<MatchTimer>().OnBeginTurn();
    Part<MatchTimer>().BeginTicking();
    letters.EnableLetterTray();
    board.OnLetterMoved();
    board.LogLetterMismatchBug();
    RaiseViewEvent(game::TurnIntroCompleteViewEvent());
}

Task<void> TurnLoop::PopulateMyTrayIfNecessary() {
    auto& board = Board();
    const int run = board.Run();
    auto state = board.State();
    const auto* me = game::FindPlayer(state, board.MyPlayerId());
    if (!me || HeldLetters(*me) >= game::TraySize) co_return;
    const auto& match = board.PlayedMatch();
    const auto drawn = FillTray(
        state, board.MyPlayerId(),
        {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount), .stealing = board.IsStealingAllowed()});
    if (drawn.empty()) co_return;
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    if (!node || board.Run() != run) co_return;
    auto& tray = Part<QuibbletLetterTray>();
    const bool isRolled = game::GetExperimentVariant(ExperimentNames::RollButton) > 0;
    tray.SetRollButtonActive(isRolled);
    if (isRolled) {
        board.SetInputEnabled(true);
        co_await tray.AwaitRollPressed();
        if (!node || board.Run() != run) co_return;
        WrapErrors(tray.PlayHideRollButtonAnimation());
    }
    co_await Part<TurnLetters>().AnimateNewLetters(drawn);
}

Task<void> TurnLoop::HandleTimerExpired() { return Part<TurnEnd>().SubmitTurn(); }

void TurnLoop::ShowMatchOverState() {
    auto& board = Board();
    const std::int64_t winner = DetermineWinner(board.State());
    const bool isWon = winner == board.MyPlayerId();
    GameOverTitle->SetText(Loc::alize(game::General, isWon ? "match_won" : winner == 0 ? "match_drawn" : "match_lost"));
    GameOverBody->SetText(board.PlayedMatch().GameEndDescription);
    GameOverPanel->SetActive(true);
    const Vec2 place = GameOverPanel->AnchoredPosition();
    GameOverPanel->SetAnchoredPosition(place - Vec2{0, GameOverPanel->Size().y});
    MoveTo(*GameOverPanel, place, {Seconds(.35), Ease::OutBack});
    Part<MatchTimer>().RenderTimeRemaining();
    PlayClip(isWon ? "MatchOver" : "MatchOverLost");
    board.SetInputEnabled(true);
    RaiseViewEvent(game::GameboardCompletedViewEvent());
}

void TurnLoop::OnPlayAgainClicked() {
    if (const auto done = Board().OnMatchDone) done(true);
}

} // namespace client
