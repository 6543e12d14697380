#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class QuibbletGameState;
class QuibbletHint;

/// A place on the board, counted from the upper left letter. Clues may stand in row or column -1.
struct Cell {
    int row = 0;
    int col = 0;
    auto operator<=>(const Cell&) const = default;
};

/// The letters of an answer, one for each cell.
std::vector<std::string> LettersOf(std::string_view answer);
/// Letters are the same in upper and lower case.
bool IsSameLetter(std::string_view one, std::string_view other);

Cell LetterCell(const QuibbletHint& word, int letter);
/// The clue stands before the first letter.
Cell ClueCell(const QuibbletHint& word);

/// A cell with its clue, or with two: the word that runs right of it and the one that runs down. Both are indices into
/// the state's hints, -1 for none.
struct ClueSpot {
    Cell cell;
    int across = -1;
    int down = -1;
};
std::vector<ClueSpot> ClueSpots(const QuibbletGameState& state);

/// Who placed a letter, when it was the computer.
constexpr std::int64_t ComputerPlayer = -1;

/// Who filled a cell; -1 when nobody did. The computer's letters carry no id of their own, they are the opponent's.
std::int64_t GetPlayerIdForSolvedTile(const QuibbletGameState& state, Cell cell, std::int64_t player);

struct BoardCell {
    std::string letter; // the answer; empty where no word passes
    bool isFilled = false;
    int multiplier = 0; // 0 for none, like the bonus
    int bonus = 0;
    bool isSeasonal = false;
    std::vector<int> words; // indices into the state's hints

    /// Waits for its letter.
    bool IsOpen() const { return !letter.empty() && !isFilled; }
};

/// The cells of a match state, as they were when the grid was made. What lies outside the board is left out.
class BoardGrid {
public:
    explicit BoardGrid(const QuibbletGameState& state);

    int Rows() const { return rows; }
    int Cols() const { return cols; }
    /// Null outside the board.
    const BoardCell* Find(Cell cell) const;
    /// The cells of a word of the state's hints, first letter first.
    const std::vector<Cell>& CellsOf(int word) const { return words[word]; }
    bool IsFilled(int word) const;
    /// Row by row.
    std::vector<Cell> OpenCells() const;
    std::vector<Cell> OpenCells(std::string_view letter) const;

    int CountFilled() const;
    int CountOpen() const { return int(OpenCells().size()); }
    /// From 0 to 1, and 1 on a board without letters.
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
