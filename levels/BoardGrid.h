#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class QuibbletGameState;
class QuibbletHint;

/// A cell of the board. The top left letter is in row 0 and column 0. Clues may be in row or column -1.
struct Cell {
    int row = 0;
    int col = 0;
    auto operator<=>(const Cell&) const = default;
};

/// Splits an answer into its letters, one for each cell.
std::vector<std::string> LettersOf(std::string_view answer);
/// Compares letters, ignoring case.
bool IsSameLetter(std::string_view one, std::string_view other);

Cell LetterCell(const QuibbletHint& word, int letter);
/// Returns the cell that contains the word's clue: the cell before the word's first letter.
Cell ClueCell(const QuibbletHint& word);

/// A clue cell. `across` and `down` are the words whose clues it holds, as indices into the state's hints; -1 for none.
struct ClueSpot {
    Cell cell;
    int across = -1;
    int down = -1;
};
std::vector<ClueSpot> ClueSpots(const QuibbletGameState& state);

/// The player id of the computer. Letters that are on the board from the start have this id, too.
constexpr std::int64_t ComputerPlayerId = -1;

/// Returns the id of the player who filled a cell; -1 if the cell is empty. In a match, letters with ComputerPlayerId
/// count as the opponent's, including those that are on the board from the start.
std::int64_t GetPlayerIdForSolvedTile(const QuibbletGameState& state, Cell cell, std::int64_t player);

struct BoardCell {
    std::string letter; // the correct letter; empty if no word crosses the cell
    bool isFilled = false;
    int multiplier = 0; // 0 if the cell has none
    int bonus = 0;      // extra points for the cell; 0 if there are none
    bool isSeasonal = false;
    std::vector<int> words; // words that cross the cell, as indices into the state's hints

    /// Whether the cell's letter has not been placed yet.
    bool IsOpen() const { return !letter.empty() && !isFilled; }
};

/// A snapshot of the cells of a match state. Ignores data for cells outside the board.
class BoardGrid {
public:
    explicit BoardGrid(const QuibbletGameState& state);

    int Rows() const { return rows; }
    int Cols() const { return cols; }
    /// Returns the cell at a position; null if the position is outside the board.
    const BoardCell* Find(Cell cell) const;
    /// Returns the cells of a word, first letter first. `word` is an index into the state's hints.
    const std::vector<Cell>& CellsOf(int word) const { return words[word]; }
    bool IsFilled(int word) const;
    /// Returns the open cells, row by row.
    std::vector<Cell> OpenCells() const;
    std::vector<Cell> OpenCells(std::string_view letter) const;

    int CountFilled() const;
    int CountOpen() const { return int(OpenCells().size()); }
    /// Returns the share of filled cells, 0 to 1; 1 on a board without letters.
    float FilledShare() const;

    void Fill(Cell cell);

private:
    BoardCell* At(Cell cell) { return const_cast<BoardCell*>(std::as_const(*this).Find(cell)); }

    int rows;
    int cols;
    std::vector<BoardCell> cells;
    std::vector<std::vector<Cell>> words;
};

} // namespace game
