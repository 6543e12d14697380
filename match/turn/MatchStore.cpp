#include "match/turn/MatchStore.h"

#include "app/GameState.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/practice/PracticeCommands.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::Errand;

namespace {

std::string LastMove(const game::QuibbletGameState& state) {
    return state.history().empty() ? std::string() : state.history().rbegin()->description();
}

/// The match as it lies in the player's record now.
void Reload(QuibbletsGameboard& board, const std::string& id) {
    const auto& matches = GameState::Player->record.practice_matches();
    const auto stored = matches.find(id);
    if (stored != matches.end())
        board.SetMatch(ToMatch(stored->second, board.MyPlayerId()), stored->second.save_state());
}

} // namespace

Errand<void> MatchStore::SaveGameState(game::QuibbletGameState state, bool advanceTurn) {
    const std::string id = Board().PlayedMatch().UniqueId, move = LastMove(state);
    co_await Enqueue(game::CreateUpdatePracticeMatchCommand(std::move(state), id, advanceTurn, move));
    if (node) Reload(Board(), id);
}

Errand<void> MatchStore::Complete(game::QuibbletGameState state) {
    const std::string id = Board().PlayedMatch().UniqueId;
    const std::int64_t me = Board().MyPlayerId(), winner = DetermineWinner(state);
    const auto name = winner == me ? Loc::alize(game::Embedded, "you") : Part<QuibbletsScoreDisplay>().OpponentName();
    const auto text = GenerateCompleteDescription(state, me, winner, name);
    co_await Enqueue(game::CreateCompletePracticeMatchCommand(std::move(state), id, false, text));
    if (node) Reload(Board(), id);
}

} // namespace client
