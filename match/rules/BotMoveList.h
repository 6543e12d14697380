#pragma once

#include "levels/BoardGrid.h"

namespace game {

/// One way to place some letters of a tray, in a few bytes: a full board allows tens of thousands.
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

/// What a move depends on: the open cells, and how many of them each word still lacks.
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
    std::vector<Word> words;     // as the state's hints
    float filledShare = 0;
    bool onlyWords;
};

/// Every way to put some letters of a tray on open cells of their letter, with its points. Equal letters trade places,
/// so that some ways occur twice.
std::vector<PossibleMove> ListMoves(const BotBoard& board, std::span<const std::string> tray);

} // namespace game
