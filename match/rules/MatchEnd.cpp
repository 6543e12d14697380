#include "match/rules/MatchEnd.h"

#include "levels/LetterBag.h"

namespace game {

namespace {

/// The match ends after this number of consecutive turns without letters, counting both players.
constexpr int emptyTurnsThatEnd = 4;

bool AreLettersSpent(const QuibbletGameState& state, std::int64_t lastMover, bool stealing) {
    const auto* next = FindOpponent(state, lastMover);
    if (!next || CountHeldLetters(*next) > 0 || !state.remaining_letters().empty()) return false;
    const auto* mover = FindPlayer(state, lastMover);
    return !stealing || !mover || CountHeldLetters(*mover) == 0;
}

bool IsStalemate(const QuibbletGameState& state) {
    const auto& turns = state.history();
    return turns.size() >= emptyTurnsThatEnd &&
           std::all_of(turns.end() - emptyTurnsThatEnd, turns.end(),
                       [](const QuibbletTurn& turn) { return turn.letters_placed().empty(); });
}

} // namespace

bool IsAllSolved(const QuibbletGameState& state) {
    return std::ranges::all_of(state.hints(), &QuibbletHint::is_solved);
}

bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool stealing) {
    return IsAllSolved(state) || AreLettersSpent(state, lastMover, stealing) || IsStalemate(state);
}

bool IsNextTurnLast(const QuibbletGameState& state, std::int64_t player, bool stealing) {
    const auto *me = FindPlayer(state, player), *opponent = FindOpponent(state, player);
    return !stealing && me && opponent && CountHeldLetters(*me) == 0 &&
           CountHeldLetters(*opponent) + state.remaining_letters_size() <= TraySize;
}

std::int64_t DetermineWinner(const QuibbletGameState& state) {
    const auto& first = state.players(0);
    const auto& second = state.players(1);
    if (first.score() == second.score()) return 0;
    return first.score() > second.score() ? first.player_id() : second.player_id();
}

} // namespace game
