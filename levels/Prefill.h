#pragma once

#include "levels/BoardGrid.h"

namespace client {
class Random;
}

namespace game {

class LivePlayer;

/// Newcomers find some letters on their first boards already. They belong to nobody, complete no word, and lie on no
/// cell that pays more; short words get theirs first.
void PrefillBoard(QuibbletGameState& state, int letters, client::Random& random);

/// As many as content and experiments say for this player and size.
void PartiallyFillFtueGame(QuibbletGameState& state, const LivePlayer& player, client::Random& random);

/// The letters that were there before the first turn.
std::set<Cell> PrefilledCells(const QuibbletGameState& state);

} // namespace game
