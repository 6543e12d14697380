#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace client {

/// The cursor on a solo board: the selected clue, and one cell of its answer. The board is passed to each function.
class SoloCursor {
public:
    int Hint() const { return hint; }
    int Cell() const { return cell; }

    /// Selects the first clue with an empty cell.
    void SelectInitialClue(const game::SoloBoard& board);
    /// Selects the next clue with an empty cell; the previous one if `direction` is -1. If no other clue has an empty
    /// cell, selects the adjacent clue.
    void SelectNextClue(const game::SoloBoard& board, int direction);
    /// Selects the tapped clue, or the word that contains the tapped letter. A second tap on the same cell selects the
    /// crossing word or the other clue.
    void TapCell(const game::SoloBoard& board, int index);
    /// Selects the other word that runs through the current cell, if there is one.
    void SwitchDirection(const game::SoloBoard& board);

    /// Moves the cursor after a letter was entered, to an empty cell if there is one.
    void MoveToNextCell(const game::SoloBoard& board);
    /// Returns the cell that the delete key clears; nullopt if there is none. If the current cell has nothing to clear,
    /// first moves the cursor back.
    std::optional<int> MoveBackToClear(const game::SoloBoard& board);

private:
    void Select(int hint, int cell);
    void SelectAt(const game::SoloBoard& board, int hint, size_t position);

    int hint = 0, cell = -1;
};

} // namespace client
