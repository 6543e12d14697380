#pragma once

#include <cstdint>

namespace game {

class QuibbletGameState;

bool IsAllSolved(const QuibbletGameState& state);
/// Whether the match is over after a turn of `lastMover`. That is the case if all words are solved, if the last four
/// turns placed no letters, or if the bag and the next player's tray are empty. With `allowsStealing`, the tray of
/// `lastMover` must be empty, too, since the next player can take letters from it.
bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool allowsStealing);
/// Whether the match ends with the opponent's next turn. That is the case if the player has no letters left, and the
/// opponent's tray has room for all letters in the bag. Always false with `allowsStealing`.
bool IsNextTurnLast(const QuibbletGameState& state, std::int64_t player, bool allowsStealing);
/// Returns the id of the winner; 0 for a draw.
std::int64_t DetermineWinner(const QuibbletGameState& state);

} // namespace game
