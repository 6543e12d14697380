#pragma once

#include "levels/BoardGrid.h"

namespace client {
class Random;
}

namespace game {

/// Who plays on a new board, and what kind of board it is.
struct BoardSetup {
    std::int64_t player = 0; // the local one, who moves first
    std::int64_t opponent = ComputerPlayer;
    std::string difficulty;
    bool hasBonusCells = true;
    bool hasSeasonalCells = true;
    /// Rules of a mode in which each cell may have a bonus, drawn from its table.
    const WackyModeMatchConfig* wackyMode = nullptr;
    /// Boards for developers: almost done, with one side far ahead.
    bool winningDevGame = false, losingDevGame = false;
    /// Boards for newcomers: letters that are there from the start, and the first tray.
    std::span<const Cell> filled = {};
    std::string_view openingTray = {};
};

/// Makes a match of a level: the state has its size and its words with their clues, and gets everything else. The trays
/// stay empty, the first turn fills them.
void SetUpBoard(QuibbletGameState& state, const BoardSetup& setup, client::Random& random);

} // namespace game
