#include "match/rules/MatchEnd.h"

#include "levels/LetterBag.h"

namespace game {

namespace {

/// A match ends after so many turns in a row without letters, by either player.
constexpr int emptyTurnsThatEnd = 4;

bool AreLettersSpent(const QuibbletGameState& state, std::int64_t lastMover, bool stealing) {
    const auto* next = FindOpponent(state, lastMover);
    if (!next || HeldLetters(*next) > 0 || !state.remaining_letters().empty()) return false;
    const auto* mover = FindPlayer(state, lastMover);
    return !stealing || !mover || HeldLetters(*mover) == 0;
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

bool EndsWithAnswer(const QuibbletGameState& state, std::int64_t player, bool stealing) {
    const auto *me = FindPlayer(state, player), *other = FindOpponent(state, player);
    return !stealing && me && other && HeldLetters(*me) == 0 &&
           HeldLetters(*other) + state.remaining_letters_size() <= TraySize;
}

std::int64_t DetermineWinner(const QuibbletGameState& state) {
    const auto& one = state.players(0);
    const auto& other = state.players(1);
    if (one.score() == other.score()) return 0;
    return one.score() > other.score() ? one.player_id() : other.player_id();
}

} // namespace game
