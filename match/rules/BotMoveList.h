#pragma once

#include "levels/BoardGrid.h"

namespace game {

/// One way to place some letters of a tray. Kept small, since a board allows tens of thousands of moves.
struct PossibleMove {
    std::array<std::int16_t, 5> cells{}; // indices into BotBoard::cells
    std::int8_t size = 0;
    std::int8_t multipliers = 0;
    std::int8_t bonuses = 0;
    bool solvesWord = false;
    int points = 0;

    bool IsPlain() const { return multipliers == 0 && bonuses == 0; }
    std::span<const std::int16_t> Cells() const { return {cells.data(), size_t(size)}; }
};

/// The open cells of a board, and those of each word. Open cells are the cells that are not filled yet.
struct BotBoard {
    BotBoard(const QuibbletGameState& state, bool onlyWords);

    struct OpenCell {
        Cell cell;
        std::string letter;
        int multiplier = 0;
        int bonus = 0;
        std::vector<int> words;
    };
    struct Word {
        int length = 0;
        std::vector<int> openCells;
    };
    std::vector<OpenCell> cells; // row by row
    std::vector<Word> words;     // one for each word of the board, in the order of `state.hints()`
    float filledShare = 0;
    bool onlyWords;
};

/// Lists every way to put letters of the tray on matching open cells, with its points. If the tray contains equal
/// letters, some moves are listed twice.
std::vector<PossibleMove> ListMoves(const BotBoard& board, std::span<const std::string> tray);

} // namespace game
