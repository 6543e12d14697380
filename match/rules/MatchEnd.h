#pragma once

#include <cstdint>

namespace game {

class QuibbletGameState;

bool IsAllSolved(const QuibbletGameState& state);
/// Whether the match is over after a turn of `lastMover`. With `allowsStealing`, players draw letters from the
/// opponent's tray once the bag is empty. So the letters are used up only when both trays are empty.
bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool allowsStealing);
/// Whether the match ends with the opponent's next turn. That is the case if the player has no letters left, and the
/// opponent's tray has room for all letters in the bag. Always false with `allowsStealing`.
bool IsNextTurnLast(const QuibbletGameState& state, std::int64_t player, bool allowsStealing);
/// Returns the id of the winner; 0 for a draw.
std::int64_t DetermineWinner(const QuibbletGameState& state);

} // namespace game
