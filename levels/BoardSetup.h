#pragma once

#include "levels/BoardGrid.h"

namespace client {
class Random;
}

namespace game {

/// The players of a new board, and its options.
struct BoardSetup {
    std::int64_t player = 0; // the local player, whose turn it is on the new board
    std::int64_t opponent = ComputerPlayerId;
    std::string difficulty;
    bool hasBonusCells = true;
    bool hasSeasonalCells = true;
    /// In wacky mode each cell may have a bonus, drawn from this table. Null in all other modes.
    const WackyModeMatchConfig* wackyMode = nullptr;
    /// For developers: creates a board that is almost complete, with the local player far ahead or far behind.
    bool winningDevGame = false, losingDevGame = false;
    /// Cells that are filled from the start. Used only for boards of new players.
    std::span<const Cell> prefilledCells = {};
    /// The letters in the tray of `player` at the start of the match. Used only for boards of new players.
    std::string_view openingTray = {};
};

/// Prepares a new board for a match: adds the players, the bonus cells and the letters. `state` must already contain
/// the board's size, words and clues.
void SetUpBoard(QuibbletGameState& state, const BoardSetup& setup, client::Random& random);

} // namespace game
