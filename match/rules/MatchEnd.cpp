#include "match/rules/MatchEnd.h"

#include "levels/LetterBag.h"

namespace game {

namespace {

/// The match ends after this number of consecutive turns without letters, counting both players.
constexpr int maxEmptyTurns = 4;

bool AreLettersSpent(const QuibbletGameState& state, std::int64_t lastMover, bool allowsStealing) {
    const auto* nextPlayer = FindOpponent(state, lastMover);
    if (!nextPlayer || CountHeldLetters(*nextPlayer) > 0 || !state.remaining_letters().empty()) return false;
    const auto* lastPlayer = FindPlayer(state, lastMover);
    return !allowsStealing || !lastPlayer || CountHeldLetters(*lastPlayer) == 0;
}

bool IsStalemate(const QuibbletGameState& state) {
    const auto& turns = state.history();
    return turns.size() >= maxEmptyTurns &&
           std::all_of(turns.end() - maxEmptyTurns, turns.end(),
                       [](const QuibbletTurn& turn) { return turn.letters_placed().empty(); });
}

} // namespace

bool IsAllSolved(const QuibbletGameState& state) {
    return std::ranges::all_of(state.hints(), &QuibbletHint::is_solved);
}

bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool allowsStealing) {
    return IsAllSolved(state) || AreLettersSpent(state, lastMover, allowsStealing) || IsStalemate(state);
}

bool IsNextTurnLast(const QuibbletGameState& state, std::int64_t player, bool allowsStealing) {
    const auto *me = FindPlayer(state, player), *opponent = FindOpponent(state, player);
    return !allowsStealing && me && opponent && CountHeldLetters(*me) == 0 &&
           CountHeldLetters(*opponent) + state.remaining_letters_size() <= TraySize;
}

std::int64_t DetermineWinner(const QuibbletGameState& state) {
    const auto& first = state.players(0);
    const auto& second = state.players(1);
    if (first.score() == second.score()) return 0;
    return first.score() > second.score() ? first.player_id() : second.player_id();
}

} // namespace game
