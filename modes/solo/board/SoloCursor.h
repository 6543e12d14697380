#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace client {

/// The cursor: the selected clue and a cell of its answer. Each function takes the current board.
class SoloCursor {
public:
    int Hint() const { return hint; }
    int Cell() const { return cell; }

    /// Selects the first clue with an empty cell.
    void SelectInitialClue(const game::SoloBoard& board);
    /// Selects the next clue with an empty cell, or the previous one if `direction` is -1; the neighbour if there is
    /// none.
    void SelectNextClue(const game::SoloBoard& board, int direction);
    /// Selects the answer of a tapped clue, or the word through a tapped letter. A second tap switches the direction.
    void TapCell(const game::SoloBoard& board, int index);
    /// Selects the other word through the cell.
    void SwitchDirection(const game::SoloBoard& board);

    /// Moves to the next empty cell after a letter was entered.
    void MoveToNextCell(const game::SoloBoard& board);
    /// Returns the cell that the delete key empties, if any: this one, or else the previous one, where the cursor
    /// moves.
    std::optional<int> MoveBackToClear(const game::SoloBoard& board);

private:
    void Select(int hint, int cell);
    void SelectAt(const game::SoloBoard& board, int hint, size_t position);

    int hint = 0, cell = -1;
};

} // namespace client
