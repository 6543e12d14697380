#pragma once

#include "levels/BoardGrid.h"
#include "state/LivePlayer.h"

namespace game {

using SoloBoard = SoloQuibbletGameState;
using SoloCell = SoloQuibbletGameCellState;

/// Says which board is meant. The day counts for daily boards alone; journey and quest have one board at a time.
struct SoloBoardId {
    SoloBoard::Type type = SoloBoard::Normal;
    int day = 0;

    static SoloBoardId Of(const SoloBoard& board) { return {board.type(), board.day_index()}; }
};

// Boards move and go with every command, so nobody keeps one over a wait: look it up each time.

/// Null when the player has no such board.
const SoloBoard* FindSoloBoard(const Player& player, SoloBoardId id);
SoloBoard* FindSoloBoard(Player& player, SoloBoardId id);

/// A journey or quest takes its board back in the command that completes it. What the board came to is still shown
/// then, so it lies here until the next one.
struct FinishedSoloBoard {
    explicit FinishedSoloBoard(LivePlayer&) {}
    SoloBoard board;
};
/// For screens: the board, or the one that has just been finished.
const SoloBoard* FindSoloBoardToShow(LivePlayer& player, SoloBoardId id);

/// Whether the board is whole: its cells are there, its words lie on it, and every letter belongs to one. One that a
/// damaged save brings back is replaced by a new one.
bool IsSoundSoloBoard(const SoloBoard& board);

int GridCoordToCellIndex(int row, int col, int width);
/// The cells of an answer's letters in reading order.
std::vector<int> CellsOf(const SoloBoard& board, const QuibbletHint& hint);
const SoloCell& CellAt(const SoloBoard& board, int index);
inline bool IsLetterCell(const SoloCell& cell) { return !cell.is_hint_cell() && !cell.correct_letter().empty(); }
inline bool IsWrong(const SoloCell& cell) {
    return !cell.entered_letter().empty() && cell.entered_letter() != cell.correct_letter();
}
int CountFillableCells(const SoloBoard& board);
bool IsFull(const SoloBoard& board);
/// The language of the clues and answers, which the keyboard follows.
std::string GetLocale(const SoloBoard& board);

} // namespace game
