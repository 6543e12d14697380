#include "match/turn/MatchStore.h"

#include "app/GameState.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/TurnTexts.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;

namespace {

std::string DescribeLastMove(const game::QuibbletGameState& state) {
    return state.history().empty() ? std::string() : state.history().rbegin()->description();
}

} // namespace

void MatchStore::Reload(const std::string& id) {
    const auto& matches = GameState::Player->record.practice_matches();
    const auto stored = matches.find(id);
    if (stored != matches.end() && Model().Match().UniqueId == id) // the player may have opened another match
        Model().SetMatch(ToMatch(stored->second, Model().MyPlayerId()), stored->second.save_state());
}

/// Stores the board after letters were dealt or swapped. Submitted turns are sent by TurnDelivery instead.
void MatchStore::StoreOnlineMatch(game::QuibbletGameState state) {
    Match match = Model().Match();
    Model().Turn().ReplacedLetters.push_back(Model().TrayAndBagLetters(Model().State()));
    Model().Turn().Board = std::make_shared<StoredBoard>(state);
    if (OnlineMatches()) WrapErrors(OnlineMatches()->Turns().UpdateMatchState(match, state));
    Model().SetMatch(std::move(match), std::move(state));
}

DetachedTask<void> MatchStore::SaveGameState(game::QuibbletGameState state, bool advanceTurn) {
    if (!Model().Match().IsPractice) co_return StoreOnlineMatch(std::move(state));
    const std::string id = Model().Match().UniqueId, move = DescribeLastMove(state);
    co_await Enqueue(game::CreateUpdatePracticeMatchCommand(std::move(state), id, advanceTurn, move));
    if (node) Reload(id);
}

DetachedTask<void> MatchStore::Complete(game::QuibbletGameState state) {
    const std::string id = Model().Match().UniqueId;
    const std::int64_t me = Model().MyPlayerId(), winner = DetermineWinner(state);
    const auto name = winner == me ? Loc::alize(game::Embedded, "you") : Model().OpponentName();
    const auto text = GenerateCompleteDescription(state, me, winner, name);
    co_await Enqueue(game::CreateCompletePracticeMatchCommand(std::move(state), id, false, text));
    if (node) Reload(id);
}

} // namespace client
