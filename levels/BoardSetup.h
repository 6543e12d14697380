#pragma once

#include "levels/BoardGrid.h"

namespace client {
class Random;
}

namespace game {

/// The players of a new board, and its options.
struct BoardSetup {
    std::int64_t player = 0; // the local one, who moves first
    std::int64_t opponent = ComputerPlayer;
    std::string difficulty;
    bool hasBonusCells = true;
    bool hasSeasonalCells = true;
    /// In wacky mode each cell may have a bonus, drawn from this table. Null in all other modes.
    const WackyModeMatchConfig* wackyMode = nullptr;
    /// Boards for developers: almost done, with one side far ahead.
    bool winningDevGame = false, losingDevGame = false;
    /// For boards of new players: cells that are filled from the start, and the letters of the first tray.
    std::span<const Cell> filled = {};
    std::string_view openingTray = {};
};

/// Turns a board into a match. The state already has its size, words and clues. The trays stay empty until the first
/// turn.
void SetUpBoard(QuibbletGameState& state, const BoardSetup& setup, client::Random& random);

} // namespace game
