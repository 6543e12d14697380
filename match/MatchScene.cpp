#include "match/MatchScene.h"

#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "match/board/QuibbletsGameboard.h"
#include "match/practice/PracticeStarter.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

void MatchScene::Describe(Description& d) {
    BaseScene::Describe(d);
    d.Bind<&MatchScene::Gameboard>();
}

Task<void> MatchScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    co_await BaseScene::Setup(std::move(arguments));
    Gameboard->OnMatchDone = [this](bool playAgain) { WrapErrors(GoOn(playAgain)); };
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Game);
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
    if (!isNew) match = PracticeStarter::FindCurrent();
    const std::string finished = isNew ? Gameboard->PlayedMatch().UniqueId : ""; // makes room for its rematch
    if (!match)
        match = co_await PracticeStarter::Begin(PracticeStarter::ChooseDifficulty(), isNew ? "rematch" : "new_practice",
                                                finished);
    if (!match) {
        co_await AlertDialog::Display(Loc::alize(game::General, "create_match_error_generic_header"),
                                      Loc::alize(game::General, "create_match_error_generic_body"));
        if (!isNew) RestartGame(); // a scene without a board leads nowhere
        co_return;
    }
    const auto& record = GameState::Player->record.practice_matches().at(match->UniqueId);
    Gameboard->RenderGameboard(std::move(*match), record.save_state());
}

void MatchScene::OnEscapePressed() { Gameboard->OnEscapePressed(); }

Task<void> MatchScene::GoOn(bool playAgain) {
    const BusyScope busy(isGoingOn);
    if (!busy) co_return;
    if (playAgain)
        co_await OpenMatch(true);
    else
        co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    Gameboard->StartGameLoop();
}

} // namespace client
