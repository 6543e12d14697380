#include "match/QuibbletsGameboard.h"

#include "app/GameState.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/OtherMatches.h"
#include "match/board/QuibbletLetterTray.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/board/TurnLetters.h"
#include "match/flow/MatchOver.h"
#include "match/flow/TurnLoop.h"
#include "match/presentation/QuibbletBotTurnSplash.h"
#include "match/presentation/TurnIntro.h"
#include "match/presentation/TurnShow.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void QuibbletsGameboard::Describe(Description& d) { d.Bind<&QuibbletsGameboard::OnBackClicked>(); }

Signal<MatchExit>& QuibbletsGameboard::MatchDone() const { return Part<TurnLoop>().matchDone; }

std::string QuibbletsGameboard::NextMatch() const { return Part<OtherMatches>().Next(); }

void QuibbletsGameboard::RenderGameboard(Match match, game::QuibbletGameState state) {
    GameState::Gameboard = std::static_pointer_cast<QuibbletsGameboard>(shared_from_this());
    EndFlows();
    Part<TurnLetters>().Clear();
    auto& played = Played();
    played.Open(std::move(match), std::move(state));

    const auto* unseen = played.UnseenTurn();
    auto& layout = Part<BoardLayout>();
    layout.LayoutGame(played.State());
    layout.ShowSolved(played.State(), unseen);
    Part<QuibbletsScoreDisplay>().SyncScore(unseen);
    Part<QuibbletLetterTray>().SetHasTrash(!played.Match().IsMiniMatch());
    Part<TurnShow>().Reset();
    Part<QuibbletBotTurnSplash>().Reset();
    // The opponent's turn is shown first, on the open board.
    Part<TurnIntro>().Reset(played.IsMyTurn() && !played.Match().IsMiniMatch() && !played.Turn().HasSeenTurnIntro &&
                            (!unseen || played.State().history_size() == 1));
}

void QuibbletsGameboard::EndFlows() {
    const auto parts = node->Components();
    EndTasks(std::vector<Object*>(parts.begin(), parts.end()));
}

void QuibbletsGameboard::StartGameLoop(std::vector<std::string> initialTrayContents) {
    EndFlows();
    WrapErrors(Part<TurnLoop>().Play(std::move(initialTrayContents)));
}

void QuibbletsGameboard::ExitMatchView() {
    Part<TurnLetters>().DisableLetterTray();
    Played().SaveLocalTurnState();
    EndFlows();
    Played().GoTo(MatchPhase::Opened);
    Part<QuibbletLetterTray>().CloseTrashTray();
}

void QuibbletsGameboard::OnBackClicked() {
    ExitMatchView();
    MatchDone()(MatchExit::Lobby);
}

void QuibbletsGameboard::OnEscapePressed() {
    auto& tray = Part<QuibbletLetterTray>();
    if (tray.IsTrashTrayOpen())
        tray.CloseTrashTray();
    else if (Part<MatchOver>().CloseOverlay())
        return;
    else if (!Part<BoardButtons>().IsBackButtonShown())
        return;
    else if (Part<MatchTimer>().IsTicking())
        WrapErrors(PromptEscape());
    else
        OnBackClicked();
}

Task<void> QuibbletsGameboard::PromptEscape() {
    const auto time = Part<MatchTimer>().Hold();
    if (co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize(game::General, "lobby_button_text"),
                                        Loc::alize(game::General, "back_to_lobby_prompt")))
        OnBackClicked();
}

void QuibbletsGameboard::OnPaused(bool paused) {
    if (!paused || Played().Match().UniqueId.empty()) return;
    Part<TurnLetters>().TakeBackDragged();
    Played().SaveLocalTurnState();
}

} // namespace client
