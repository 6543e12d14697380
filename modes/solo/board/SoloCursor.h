#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace client {

/// Where the player writes: a clue, and one cell of its answer. Each function is told how the board stands now.
class SoloCursor {
public:
    int Hint() const { return hint; }
    int Cell() const { return cell; }

    /// The first clue that has a gap.
    void SelectInitialClue(const game::SoloBoard& board);
    /// On to the next clue that has a gap, or back with -1; the neighbour when there is none.
    void SelectNextClue(const game::SoloBoard& board, int direction);
    /// A tap on a clue leads to its answer, one on a letter to the word through it; a second tap turns direction.
    void TapCell(const game::SoloBoard& board, int index);
    /// The other word through the cell.
    void TurnDirection(const game::SoloBoard& board);

    /// A letter has been entered: on to the next gap.
    void GoOn(const game::SoloBoard& board);
    /// The cell that the delete key empties, if any: this one, else the one before, to which the cursor goes.
    std::optional<int> GoBack(const game::SoloBoard& board);

private:
    void Select(int hint, int cell);
    void SelectAt(const game::SoloBoard& board, int hint, size_t position);

    int hint = 0, cell = -1;
};

} // namespace client
