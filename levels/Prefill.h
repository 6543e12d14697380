#pragma once

#include "levels/BoardGrid.h"

namespace client {
class Random;
}

namespace game {

class LivePlayer;

/// Fills some letters of a new player's board before the match, beginning with short words. These letters belong to
/// neither player, complete no word, and are not on bonus cells.
void PrefillBoard(QuibbletGameState& state, int letters, client::Random& random);

/// Calls PrefillBoard with the number of letters that the content and experiments set for this player and difficulty.
void PartiallyFillFtueGame(QuibbletGameState& state, const LivePlayer& player, client::Random& random);

/// Returns the cells that PrefillBoard has filled.
std::set<Cell> PrefilledCells(const QuibbletGameState& state);

} // namespace game
