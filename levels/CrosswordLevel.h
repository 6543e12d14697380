#pragma once

namespace client {

/// One answer of a crossword with its clue. `row` and `col` are the cell of the first letter.
struct LevelWord {
    std::string answer;
    std::string clue;
    std::string icon; // a picture clue, which some boards show instead of the text
    bool isThemed = false;
    bool isVertical = false;
    int row = 0;
    int col = 0;
    int hintId = 0;

    bool operator==(const LevelWord&) const = default;
};

/// An arrow-word crossword. Each clue stands in the cell before its answer. The clues of words that begin in the first
/// column or row are outside the grid, in column or row -1.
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
/// Whether another word's clue is in the same cell, so that each clue has only half of the cell.
bool SharesClueCell(const CrosswordLevel& level, const LevelWord& word);

/// Parses a file from `data/levels/first`: a board for new players, including its clues.
std::expected<CrosswordLevel, std::string> ReadLevel(std::string_view json);

/// Returns the errors in a level, one sentence each; empty if there are none. FindClueFaults checks the texts of the
/// clues.
std::vector<std::string> FindLevelFaults(const CrosswordLevel& level);
/// Returns the errors in a level's clues, one sentence each; empty if all clues are valid.
std::vector<std::string> FindClueFaults(const CrosswordLevel& level);

/// Returns the reason why a clue cannot be stored or does not fit into its cell; empty for a valid clue. `isShared`:
/// the clue has only half a cell.
std::string FindClueFault(std::string_view clue, bool isShared);

} // namespace client
