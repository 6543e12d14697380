#pragma once

#include <cstdint>

namespace game {

class QuibbletGameState;

bool IsAllSolved(const QuibbletGameState& state);
/// Asked after each turn. `stealing`: a player may refill his tray from the other's once the bag is empty.
bool IsMatchOver(const QuibbletGameState& state, std::int64_t lastMover, bool stealing);
/// The player has no letter left, and the other draws all that there are: his next turn is the last.
bool EndsWithAnswer(const QuibbletGameState& state, std::int64_t player, bool stealing);
/// 0 for a draw.
std::int64_t DetermineWinner(const QuibbletGameState& state);

} // namespace game
