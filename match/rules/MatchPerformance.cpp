#include "match/rules/MatchPerformance.h"

namespace game {

MatchCompletionPerformance GetPerformance(const QuibbletGamePlayer& player, const QuibbletGameState& state,
                                          std::int64_t winner) {
    int turns = 0, perfectTurns = 0, letters = 0, bestTurn = 0, words = 0, bonusCells = 0;
    for (const auto& turn : state.history()) {
        if (turn.player_id() != player.player_id()) continue;
        ++turns;
        letters += turn.letters_placed_size();
        bestTurn = std::max(bestTurn, turn.total_score());
        for (const auto& modifier : turn.modifiers()) {
            perfectTurns += modifier.has_tray_emptied();
            words += modifier.has_word_completed();
            bonusCells += modifier.has_bonus() || modifier.has_multiplier();
        }
    }
    MatchCompletionPerformance performance;
    performance.set_turns_submitted(turns);
    performance.set_perfect_turns_submitted(perfectTurns);
    performance.set_total_points_won(player.score());
    performance.set_total_letters_completed(letters);
    performance.set_best_turn(bestTurn);
    performance.set_total_words_completed(words);
    performance.set_total_bonus_squares(bonusCells);
    performance.set_did_win(winner != 0 && winner == player.player_id());
    performance.set_did_draw(winner == 0);
    return performance;
}

} // namespace game
