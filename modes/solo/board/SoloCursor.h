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
    /// Selects the crossing word in the current cell.
    void SwitchDirection(const game::SoloBoard& board);

    /// Moves the cursor after a letter was entered:
    /// - to the next empty cell of the answer
    /// - if the answer is full, to the next clue with an empty cell
    /// - if the whole board is full, to the following cell of the answer or, after its last cell, to the next clue
    void MoveToNextCell(const game::SoloBoard& board);
    /// Handles the delete key. If the current cell can be cleared, returns it. Otherwise moves the cursor back by one
    /// cell, and returns that cell if it can be cleared. At the start of an answer, moves the cursor to the end of the
    /// previous clue's answer and returns nullopt.
    std::optional<int> MoveBackToClear(const game::SoloBoard& board);

private:
    void Select(int hint, int cell);
    void SelectAt(const game::SoloBoard& board, int hint, size_t position);

    int hint = 0, cell = -1;
};

} // namespace client
