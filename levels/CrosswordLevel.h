#pragma once

namespace client {

/// One answer of a crossword with its clue. `row` and `col` are the cell of the first letter.
struct LevelWord {
    std::string answer;
    std::string clue;
    std::string icon; // a picture clue, for boards that show one instead of the text
    bool isThemed = false;
    bool isVertical = false;
    int row = 0;
    int col = 0;
    int hintId = 0;

    bool operator==(const LevelWord&) const = default;
};

/// An arrow-word crossword. Each clue stands in the cell before its answer; above and left of the grid is a border for
/// the first row and column.
struct CrosswordLevel {
    std::string id;
    int rows = 0;
    int cols = 0;
    std::string theme;
    std::vector<LevelWord> words;

    bool operator==(const CrosswordLevel&) const = default;
};

using Cell = std::pair<int, int>; // row, column

Cell ClueCell(const LevelWord& word);
Cell LetterCell(const LevelWord& word, int letter);
/// Whether another word has its clue in the same cell, so that each has half of it.
bool SharesClueCell(const CrosswordLevel& level, const LevelWord& word);

/// Parses a board for new players, from `data/levels/first`. It has clues of its own.
std::expected<CrosswordLevel, std::string> ReadLevel(std::string_view json);

/// Returns the errors in a level's grid, one sentence each; none if it can be played.
std::vector<std::string> FindLevelFaults(const CrosswordLevel& level);
/// Returns the errors in a level's own clues.
std::vector<std::string> FindClueFaults(const CrosswordLevel& level);

/// Returns why a clue cannot be stored, or shown in its cell; empty if it can. `isShared`: it has only half a cell.
std::string FindClueFault(std::string_view clue, bool isShared);

} // namespace client
