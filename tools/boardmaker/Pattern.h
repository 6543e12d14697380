#pragma once

#include "levels/CrosswordLevel.h"

namespace boardmaker {

using client::Cell;
using Random = std::mt19937_64;

/// Consecutive cells in a row or column, which hold one word.
struct Slot {
    int row = 0;
    int col = 0;
    bool isVertical = false;
    int length = 0;

    Cell At(int letter) const { return isVertical ? Cell{row + letter, col} : Cell{row, col + letter}; }
};

/// Defines which cells of a board contain clues. All other cells contain letters.
struct Pattern {
    int rows = 0;
    int cols = 0;
    std::vector<std::uint8_t> clues; // for each cell, row by row: 1 if it contains clues, otherwise 0

    bool IsClue(int row, int col) const { return clues[row * cols + col]; }
    bool IsLetter(int row, int col) const {
        return row >= 0 && col >= 0 && row < rows && col < cols && !IsClue(row, col);
    }
    std::vector<Slot> Slots() const;
};

/// Generates a dense pattern of cells for letters and cells for clues. Every letter is part of a word, adjacent letters
/// always form a word, and at least one word starts beside each cell for clues. Returns none if the search fails;
/// another call may succeed.
std::optional<Pattern> MakePattern(int rows, int cols, Random& random);

} // namespace boardmaker
