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
/// Whether another word begins at the same cell, so that each clue has half of it.
bool SharesClueCell(const CrosswordLevel& level, const LevelWord& word);

/// A newcomer's board, `data/levels/first`, which brings its clues along.
std::expected<CrosswordLevel, std::string> ReadLevel(std::string_view json);

/// Everything that is wrong with a level's grid, one sentence each, naming the word; nothing when it can be played.
std::vector<std::string> FindLevelFaults(const CrosswordLevel& level);
/// The same of its clues, where it has them.
std::vector<std::string> FindClueFaults(const CrosswordLevel& level);

/// Why a clue cannot be shown in its cell or stored, or nothing. `isShared`: half a cell only.
std::string FindClueFault(std::string_view clue, bool isShared);

} // namespace client
