// Ends the match on the board, won or lost.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "match/QuibbletsGameboard.h"
#include "match/turn/MatchStore.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> EndMatch(bool isWon) {
    const auto board = GameState::Gameboard.lock();
    if (!board || board->Played().Phase() != MatchPhase::Playing || board->Played().Match().IsMiniMatch()) co_return;
    ServiceLocator::UI->OnEscapePressed(); // these tools lie over it
    auto state = board->Played().State();
    for (auto& player : *state.mutable_players())
        player.set_score((player.player_id() == board->Played().MyPlayerId()) == isWon ? 20 : 10);
    if (co_await board->node->Get<MatchStore>()->Complete(std::move(state))) board->StartGameLoop();
}

const DeveloperTools tools([](DeveloperTools& tools) {
    tools.Button("Win Match", [] { WrapErrors(EndMatch(true)); });
    tools.Button("Lose Match", [] { WrapErrors(EndMatch(false)); });
});

} // namespace
} // namespace client
