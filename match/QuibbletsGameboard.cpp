#include "match/QuibbletsGameboard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/OtherMatches.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLetters.h"
#include "match/flow/MatchOver.h"
#include "match/flow/MiniMatchTurn.h"
#include "match/flow/TurnLoop.h"
#include "match/flow/TurnPrompts.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/LetterPickerDialog.h"
#include "match/presentation/QuibbletBotTurnSplash.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnScoreAnimation.h"
#include "match/rules/MatchHooks.h"
#include "match/turn/TurnRecords.h"
#include "match/waiting/OnlineOpponent.h"
#include "match/waiting/QuibbletChatView.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using namespace platform;

namespace {

Task<bool> AskToConfirm(const char* header, const char* body) {
    return ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize(game::General, header),
                                  Loc::alize(game::General, body));
}
/// Asks whether to go home. The match stays as it is until the player returns.
Task<bool> ConfirmGoingHome() { return AskToConfirm("lobby_button_text", "back_to_lobby_prompt"); }

Task<bool> ConfirmLeavingMatch(const Match& match) {
    if (!match.IsPractice) return AskToConfirm("resign_duel_confirm_header", "resign_duel_confirm_body");
    const auto confirmation = MatchHooks::LeaveConfirmations.find(match.LocalType);
    return confirmation == MatchHooks::LeaveConfirmations.end() ? ConfirmGoingHome() : confirmation->second(match);
}

} // namespace

void QuibbletsGameboard::Describe(Description& d) { d.Bind<&QuibbletsGameboard::OnBackClicked>(); }

void QuibbletsGameboard::OnCreated() {
    if (!ServiceLocator::Matches) return;
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, &QuibbletsGameboard::ReloadIfOutdated);
    // Checks again when a turn starts, since ReloadIfOutdated() ignores updates while the opponent's turn or an ad is
    // shown.
    Model().changed.Add(*this, [this] {
        if (Model().Phase() != MatchPhase::StartingTurn) return;
        if (const Match* match = ServiceLocator::Matches->Service().Find(Model().Match().UniqueId))
            ReloadIfOutdated(*match);
    });
}

void QuibbletsGameboard::ReloadIfOutdated(const Match& match) {
    if (!IsPlayingTurnOf(match)) return;
    const bool isConcededByMe = match.Conceded && !match.TimedOut && match.ConcededBy == match.MyPlayerId;
    if (match.IsComplete() ? !isConcededByMe : match.TurnCount > Model().Match().TurnCount)
        WrapErrors(ReloadMatch(match));
}

Signal<MatchExit>& QuibbletsGameboard::ExitChosen() const { return Part<TurnLoop>().exitChosen; }

std::string QuibbletsGameboard::NextMatchId() const { return Part<OtherMatches>().NextMatchId(); }

void QuibbletsGameboard::RenderGameboard(Match match, game::QuibbletGameState state) {
    GameState::Gameboard = std::static_pointer_cast<QuibbletsGameboard>(shared_from_this());
    CancelPartTasks();
    Part<TurnLetters>().Clear();
    auto& model = Model();
    model.Open(std::move(match), std::move(state));

    const auto* unseenTurn = model.UnseenTurn();
    auto& layout = Part<BoardLayout>();
    layout.LayoutGame(model.State());
    layout.ShowSolved(model.State(), unseenTurn);
    Part<QuibbletsScoreDisplay>().SyncScore(unseenTurn);
    const bool isSurvivor = model.Match().LocalType == game::LocalMatchType::SurvivorMode;
    Part<QuibbletLetterTray>().SetHasTrash(!model.Match().IsMiniMatch() && !isSurvivor);
    Part<TurnScoreAnimation>().Reset();
    Part<QuibbletBotTurnSplash>().Reset();
    // Covers the board until the turn's intro. If the opponent's last turn must be shown first, leaves the board
    // visible. At the start of a match, covers it in any case, because the match's intro comes first.
    Part<TurnIntro>().Reset(model.IsMyTurn() && !model.Match().IsMiniMatch() && !model.Turn().HasSeenTurnIntro &&
                            (!unseenTurn || model.State().history_size() == 1));
}

void QuibbletsGameboard::CancelPartTasks() {
    const auto parts = node->Components();
    CancelTasks(std::vector<Object*>(parts.begin(), parts.end()));
}

void QuibbletsGameboard::StartGameLoop(std::vector<std::string> initialTrayContents) {
    CancelPartTasks();
    WrapErrors(Part<TurnLoop>().Play(std::move(initialTrayContents)));
}

void QuibbletsGameboard::ExitMatchView() {
    Part<TurnLetters>().DisableLetterTray();
    Model().SaveLocalTurnState();
    CancelPartTasks();
    Model().SetPhase(MatchPhase::Idle);
    Part<QuibbletLetterTray>().CloseTrashTray();
}

bool QuibbletsGameboard::IsPlayingTurnOf(const Match& match) const {
    const MatchPhase phase = Model().Phase();
    return !match.IsPractice && match.UniqueId == Model().Match().UniqueId &&
           (phase == MatchPhase::StartingTurn || phase == MatchPhase::Playing);
}

Task<void> QuibbletsGameboard::ReloadMatch(Match match) {
    co_await NextFrame(); // the code that has reported the change must finish before the match is replaced
    // Closes an open offer of help or choice of letters: the player would pay for a turn that no longer counts.
    if (auto* offer = ServiceLocator::UI->FindDialog<HelpOfferDialog>()) offer->Close();
    if (auto* letterPicker = ServiceLocator::UI->FindDialog<LetterPickerDialog>()) letterPicker->Close();
    auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
    while (Part<OnlineOpponent>().IsPlayerBusy()) co_await Wait(std::chrono::milliseconds(100));
    if (!state || !IsPlayingTurnOf(match)) co_return;
    Model().Turn().HasSeenTurnIntro = true; // skips the opponent's last turn and the start button
    ExitMatchView();
    RenderGameboard(std::move(match), std::move(*state));
    StartGameLoop(); // must be last, since it cancels this task
}

void QuibbletsGameboard::OnBackClicked() {
    if (!CanLeaveWithoutConfirmation()) return WrapErrors(PromptLeaving());
    const bool isNoticeDue = Part<MatchTimer>().IsTicking() && !game::CheckFlag(*GameState::Player, "turn_left_told");
    GoBackToLobby();
    if (!isNoticeDue) return;
    WrapErrors(Enqueue(game::CreateSetFlagCommand("turn_left_told", 1)));
    WrapErrors(FlyUpText::PlayGeneric(Loc::alize("turn_waits")));
}

void QuibbletsGameboard::GoBackToLobby() {
    ExitMatchView();
    ExitChosen()(MatchExit::Lobby);
}

bool QuibbletsGameboard::CanLeaveWithoutConfirmation() const {
    const Match& match = Model().Match();
    if (match.IsComplete()) return true;
    if (!match.IsPractice) return !match.IsDuelMatch();
    return match.LocalType != game::LocalMatchType::ThemedDaily &&
           !MatchHooks::LeaveConfirmations.contains(match.LocalType);
}

Task<void> QuibbletsGameboard::PromptLeaving() {
    if (co_await ConfirmLeaving()) GoBackToLobby();
}

Task<bool> QuibbletsGameboard::ConfirmLeavingDuel() {
    const bool isConcession = Model().Match().IsDuelMatch() && !Model().Match().IsComplete();
    co_return Model().Phase() == MatchPhase::Idle || !isConcession || co_await ConfirmLeaving();
}

Task<bool> QuibbletsGameboard::ConfirmLeaving() {
    const ReentrancyGuard guard(isConfirming);
    if (!guard) co_return false;
    const auto clockPause = Part<MatchTimer>().PauseClock();
    const Match match = Model().Match();
    const bool wantsToLeave = co_await ConfirmLeavingMatch(match);
    if (match.IsDuelMatch()) {
        Part<TurnRecords>().LogDuelLeaveChoice(wantsToLeave, false);
        const Match* current =
            wantsToLeave && OnlineMatches() ? OnlineMatches()->Service().Find(match.UniqueId) : nullptr;
        if (current && !current->IsComplete()) // the opponent may have ended the match before the player answered
            WrapErrors(OnlineMatches()->Turns().ConcedeMatch(*current));
    }
    co_return wantsToLeave;
}

void QuibbletsGameboard::OnEscapePressed() {
    if (Part<TurnPrompts>().CloseCurrent() || Part<MatchOver>().CloseOverlay() || Part<MiniMatchTurn>().CloseResult())
        return;
    else if (!Part<BoardButtons>().IsBackButtonShown())
        return;
    else if (Part<MatchTimer>().IsTicking() && CanLeaveWithoutConfirmation())
        WrapErrors(PromptEscape());
    else
        OnBackClicked();
}

Task<void> QuibbletsGameboard::PromptEscape() {
    const ReentrancyGuard guard(isConfirming);
    if (!guard) co_return;
    const auto clockPause = Part<MatchTimer>().PauseClock();
    if (co_await ConfirmGoingHome()) GoBackToLobby();
}

void QuibbletsGameboard::OnPaused(bool paused) {
    if (!paused || Model().Match().UniqueId.empty()) return;
    Part<TurnLetters>().ReturnDraggedLetters();
    Model().SaveLocalTurnState();
}

std::shared_ptr<QuibbletsGameboard> ShownBoard() {
    const auto board = GameState::Gameboard.lock();
    return board && board->node && board->node->IsActiveInTree() ? board : nullptr;
}

} // namespace client
