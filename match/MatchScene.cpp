#include "match/MatchScene.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/board/QuibbletsGameboard.h"
#include "match/practice/PracticeStarter.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

void MatchScene::Describe(Description& d) {
    BaseScene::Describe(d);
    d.Bind<&MatchScene::Gameboard>();
}

Task<void> MatchScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    co_await BaseScene::Setup(std::move(arguments));
    Gameboard->OnMatchDone = [this](bool playAgain) { OnMatchDone(playAgain); };
    co_await OpenMatch(false);
}

Task<void> MatchScene::OnDisplayed() {
    Gameboard->StartGameLoop();
    co_return;
}

Task<void> MatchScene::CleanUp() {
    Gameboard->ExitMatchView();
    co_return;
}

Task<void> MatchScene::OpenMatch(bool isNew) {
    std::optional<Match> match;
    if (!isNew) match = PracticeStarter::FindUnfinished();
    if (!match) match = co_await PracticeStarter::Begin(PracticeStarter::ChooseDifficulty(), "new_practice");
    if (!match) {
        co_await AlertDialog::Display(Loc::alize(game::General, "create_match_error_generic_header"),
                                      Loc::alize(game::General, "create_match_error_generic_body"));
        co_return;
    }
    const auto& record = GameState::Player->record.practice_matches().at(match->UniqueId);
    Gameboard->RenderGameboard(std::move(*match), record.save_state());
}

void MatchScene::OnEscapePressed() {
    if (ServiceLocator::UI) WrapErrors(ServiceLocator::UI->BeginPromptQuit());
}

void MatchScene::OnMatchDone(bool playAgain) {
    if (!playAgain) return OnEscapePressed();
    WrapErrors([](Ref<MatchScene> self) -> Task<void> {
        co_await self->OpenMatch(true);
        if (self) self->Gameboard->StartGameLoop();
    }(this));
}

} // namespace client
