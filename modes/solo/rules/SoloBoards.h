#pragma once

#include "levels/BoardGrid.h"
#include "state/LivePlayer.h"

namespace game {

using SoloBoard = SoloQuibbletGameState;
using SoloCell = SoloQuibbletGameCellState;

/// Identifies a solo board. `day` matters only for daily boards; journey and quest have one board at a time.
struct SoloBoardId {
    SoloBoard::Type type = SoloBoard::Normal;
    int day = 0;

    static SoloBoardId Of(const SoloBoard& board) { return {board.type(), board.day_index()}; }
};

// Any command may move or delete a board, so keep no pointer across a `co_await`; look the board up again.

/// Returns null if the player has no such board.
const SoloBoard* FindSoloBoard(const Player& player, SoloBoardId id);
SoloBoard* FindSoloBoard(Player& player, SoloBoardId id);

/// The last completed board of a journey or quest. The command that completes the board removes it from the record, but
/// the screen still shows it.
struct FinishedSoloBoard {
    explicit FinishedSoloBoard(LivePlayer&) {}
    SoloBoard board;
};
/// Returns the board for display, even if it has just been completed and removed.
const SoloBoard* FindSoloBoardToShow(LivePlayer& player, SoloBoardId id);

/// Whether the board is valid: it has all its cells, its words fit on it, and every letter belongs to a word. An
/// invalid board from a damaged save is replaced.
bool IsValidSoloBoard(const SoloBoard& board);

int GridCoordToCellIndex(int row, int col, int width);
/// Returns the cells of an answer's letters in reading order.
std::vector<int> CellsOf(const SoloBoard& board, const QuibbletHint& hint);
const SoloCell& CellAt(const SoloBoard& board, int index);
inline bool IsLetterCell(const SoloCell& cell) { return !cell.is_hint_cell() && !cell.correct_letter().empty(); }
inline bool IsWrong(const SoloCell& cell) {
    return !cell.entered_letter().empty() && cell.entered_letter() != cell.correct_letter();
}
int CountFillableCells(const SoloBoard& board);
bool IsFull(const SoloBoard& board);
/// Returns the language of the clues and answers, which the keyboard follows.
std::string GetLocale(const SoloBoard& board);

} // namespace game
