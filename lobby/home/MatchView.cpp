#include "lobby/home/MatchView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

void MatchView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&MatchView::Gameboard>();
}

void MatchView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    Gameboard->MatchDone().Add(*this, [this](MatchExit exit) {
        if (exit == MatchExit::Lobby)
            Back();
        else
            WrapErrors(PlayOn(exit));
    });
}

Task<std::string> MatchView::BeginMatch(std::string source, std::string rematchOf) {
    const auto match =
        co_await PracticeStarter::Begin(PracticeStarter::ChooseDifficulty(), std::move(source), std::move(rematchOf));
    if (match) co_return match->UniqueId;
    co_await AlertDialog::Display(Loc::alize(game::General, "create_match_error_generic_header"),
                                  Loc::alize(game::General, "create_match_error_generic_body"));
    co_return "";
}

bool MatchView::CanShow(const std::string& matchId) {
    return GameState::Player->record.practice_matches().contains(matchId);
}

void MatchView::Render(const std::string& matchId) {
    const game::Player& player = GameState::Player->record;
    const game::PracticeMatch& record = player.practice_matches().at(matchId);
    Gameboard->RenderGameboard(ToMatch(record, player.id()), record.save_state());
}

Task<void> MatchView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    Render(dynamic_cast<const MatchViewParams&>(*parameters).MatchId);
    co_return;
}

void MatchView::OnShowing(bool) {
    isPlaying = true;
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Game);
}

void MatchView::OnShown(bool back) {
    ScreenView::OnShown(back);
    Gameboard->StartGameLoop();
}

void MatchView::OnHidding(bool back) {
    ScreenView::OnHidding(back);
    if (std::exchange(isPlaying, false)) Gameboard->ExitMatchView();
}

bool MatchView::OnEscapePressed() {
    Gameboard->OnEscapePressed();
    return true;
}

Task<void> MatchView::PlayOn(MatchExit exit) {
    if (!Scene().InputEnabled()) co_return;
    const InputLock lock(Scene());
    std::string next = exit == MatchExit::NextMatch ? Gameboard->NextMatch() : "";
    if (next.empty()) {
        const bool isRematch = exit == MatchExit::Rematch;
        next = co_await BeginMatch(isRematch ? "rematch" : "game_over",
                                   isRematch ? Gameboard->Played().Match().UniqueId : "");
    }
    if (next.empty() || !isPlaying) co_return;
    Render(next);
    Gameboard->StartGameLoop();
}

} // namespace client
