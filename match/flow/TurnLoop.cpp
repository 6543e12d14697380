#include "match/flow/TurnLoop.h"

#include "app/ExperimentNames.h"
#include "app/SoundManager.h"
#include "app/ViewEventBus.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLetters.h"
#include "match/flow/TurnEnd.h"
#include "match/guides/TileGuide.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnShow.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/MatchEnd.h"
#include "match/turn/MatchStore.h"
#include "match/turn/TurnRecords.h"
#include "match/TutorialHooks.h"
#include "match/waiting/PracticeOpponent.h"
#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void TurnLoop::Describe(Description& d) {
    d.Bind<&TurnLoop::GameOverPanel, &TurnLoop::GameOverTitle, &TurnLoop::GameOverBody,
           &TurnLoop::OnPlayAgainClicked>();
}

bool TurnLoop::IsCuratedFirstTurn() const {
    auto& board = Board();
    const auto* me = game::FindPlayer(board.State(), board.MyPlayerId());
    return board.State().is_curated() && me && !me->has_last_turn() &&
           std::ranges::all_of(board.Turn().LocalLetters, &LocallyPlacedLetter::InTray);
}

bool TurnLoop::IsTimerDelayed() const {
    return game::GetExperimentVariant(ExperimentNames::TutorialDelayedTimer) >= 1 && Board().FTUEMatchCount() >= 1 &&
           Board().PlayedMatch().TurnCount < 1;
}

Task<void> TurnLoop::Start(std::vector<std::string> initialTrayContents) {
    auto& board = Board();
    const std::int64_t me = board.MyPlayerId();
    auto& letters = Part<TurnLetters>();
    auto& intro = Part<TurnIntro>();
    GameOverPanel->SetActive(false);
    board.SetInputEnabled(false);
    board.SetSubmitButton(false, false);
    letters.Clear();
    Part<TurnShow>().Reset();
    board.ShowState(); // the player may have wanted to leave while a turn was being shown
    // Those that are left wait in the tray while the opponent's turn is shown.
    if (!IsCuratedFirstTurn()) letters.Restore(board.Turn().LocalLetters);
    Part<TileGuide>().Reset();
    RaiseViewEvent(game::GameLoopStartedViewEvent());
    if (gameLoopSuppressed) co_return;

    Part<TutorialHooks>().FTUEToggleBackButton(board.BackButtonAllowed());
    const bool isIntroDue = !board.Turn().HasSeenTurnIntro;
    co_await intro.DoTurnIntroIfNecessary();
    if (board.PlayedMatch().IsComplete()) {
        board.Turn().HasSeenTurnIntro = true;
        board.SaveLocalTurnState();
        ShowMatchOverState();
        co_return;
    }
    const auto& history = board.State().history();
    if (!history.empty() && history.rbegin()->player_id() == me) { // the computer has not answered yet
        co_await Part<PracticeOpponent>().TakePracticeTurn();
        co_return;
    }
    Part<QuibbletsScoreDisplay>().SyncScore();
    Part<QuibbletsScoreDisplay>().SetTurnOf(me);
    Part<MatchTimer>().OnBeginTurn();
    if (isIntroDue && !board.PlayedMatch().IsMiniMatch()) {
        const bool hasStarted = co_await intro.ShowCountDownTimer();
        if (!hasStarted) co_return;
    }
    board.Turn().HasSeenTurnIntro = true;
    board.SaveLocalTurnState();
    co_await BeginPlayersTurn(std::move(initialTrayContents));
}

Task<void> TurnLoop::BeginPlayersTurn(std::vector<std::string> initialTrayContents) {
    auto& board = Board();
    auto& letters = Part<TurnLetters>();
    if (IsCuratedFirstTurn()) {
        std::vector<std::string> dealt;
        for (const auto& letter : board.Turn().LocalLetters) dealt.push_back(letter.Letter);
        co_await letters.AnimateNewLetters(std::move(dealt));
    } else {
        Part<BoardLayout>().RevealTurnLetters(board.Turn());
    }
    if (initialTrayContents.empty())
        co_await PopulateMyTrayIfNecessary();
    else
        co_await DealLetters(std::move(initialTrayContents));
    board.SetInputEnabled(true);
    if (!board.PlayedMatch().IsMiniMatch() && !IsTimerDelayed()) Part<MatchTimer>().BeginTicking();
    letters.EnableLetterTray();
    board.OnLetterMoved();
    board.LogLetterMismatchBug();
    RaiseViewEvent(game::TurnIntroCompleteViewEvent());
}

Task<void> TurnLoop::DealLetters(std::vector<std::string> dealt) {
    auto& board = Board();
    auto state = board.State();
    auto* me = game::FindPlayer(state, board.MyPlayerId());
    if (!me) co_return;
    DealTray(state, *me, dealt);
    Part<TurnLetters>().Clear();
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    co_await Part<TurnLetters>().AnimateNewLetters(std::move(dealt));
    Part<TurnLetters>().EnableLetterTray();
    board.OnLetterMoved();
}

Task<void> TurnLoop::PopulateMyTrayIfNecessary() {
    auto& board = Board();
    auto state = board.State();
    const auto* me = game::FindPlayer(state, board.MyPlayerId());
    if (!me || HeldLetters(*me) >= game::TraySize) co_return;
    const auto& match = board.PlayedMatch();
    auto drawn = FillTray(
        state, board.MyPlayerId(),
        {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount), .stealing = board.IsStealingAllowed()});
    if (drawn.empty()) co_return;
    co_await Part<MatchStore>().SaveGameState(std::move(state), false);
    auto& tray = Part<QuibbletLetterTray>();
    const bool isRolled = game::GetExperimentVariant(ExperimentNames::RollButton) > 0;
    tray.SetRollButtonActive(isRolled);
    if (isRolled) {
        board.SetInputEnabled(true);
        co_await tray.AwaitRollPressed();
        WrapErrors(tray.PlayHideRollButtonAnimation());
    }
    co_await Part<TurnLetters>().AnimateNewLetters(std::move(drawn));
}

Task<void> TurnLoop::HandleTimerExpired() { return Part<TurnEnd>().SubmitTurn(); }

void TurnLoop::ShowMatchOverState() {
    auto& board = Board();
    const bool isNews = Part<TurnRecords>().RecordMatchCompleteIfRequired();
    board.SaveLocalTurnState();
    const std::int64_t winner = DetermineWinner(board.State());
    const bool isWon = winner == board.MyPlayerId();
    GameOverTitle->SetText(Loc::alize(game::General, isWon ? "match_won" : winner == 0 ? "match_drawn" : "match_lost"));
    GameOverBody->SetText(board.PlayedMatch().GameEndDescription);
    GameOverPanel->SetActive(true);
    const Vec2 place = GameOverPanel->AnchoredPosition();
    GameOverPanel->SetAnchoredPosition(place - Vec2{0, GameOverPanel->Size().y});
    MoveTo(*GameOverPanel, place, {Seconds(.35), Ease::OutBack});
    Part<MatchTimer>().SetAsDone();
    Part<QuibbletsScoreDisplay>().SetTurnOf(0);
    if (isNews) PlayClip(isWon ? "MatchOver" : "MatchOverLost");
    board.SetInputEnabled(true);
}

void TurnLoop::OnPlayAgainClicked() {
    if (const auto done = Board().OnMatchDone) done(true);
}

} // namespace client
