#pragma once

#include <cstdint>

namespace game {

class QuibbletGameState;

bool IsAllSolved(const QuibbletGameState& state);
/// Whether the match is over. Call after each turn. `allowsStealing`: once the bag is empty, a player may refill the
/// tray from the opponent's tray.
bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool allowsStealing);
/// Whether the opponent's next turn is the last: the player has no letters left, and the opponent draws all that
/// remain.
bool IsNextTurnLast(const QuibbletGameState& state, std::int64_t player, bool allowsStealing);
/// Returns the id of the winner; 0 for a draw.
std::int64_t DetermineWinner(const QuibbletGameState& state);

} // namespace game
