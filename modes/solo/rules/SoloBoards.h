#pragma once

#include "levels/BoardGrid.h"
#include "state/LivePlayer.h"

namespace game {

using SoloBoard = SoloQuibbletGameState;
using SoloCell = SoloQuibbletGameCellState;

/// Identifies a solo board. `day` matters only for the type Normal, which has a board for each day. A journey and a
/// quest have only one board at a time.
struct SoloBoardId {
    SoloBoard::Type type = SoloBoard::Normal;
    int day = 0;

    static SoloBoardId Of(const SoloBoard& board) { return {board.type(), board.day_index()}; }
};

// Do not keep a pointer to a board across a `co_await`, since any command may move or delete boards. Look the board up
// again.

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

/// Whether the board can be used. Damaged saves can contain invalid boards.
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
/// Returns the language of the clues and answers. It determines the keyboard.
std::string GetLocale(const SoloBoard& board);

} // namespace game
