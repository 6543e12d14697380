#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// A word that can be an answer on boards, with its clues, best first.
struct CluedWord {
    std::string answer;
    std::vector<std::string> clues;
};

/// Reads `data/levels/clues.tsv`: a line per word, the answer and its clues separated by tabs, sorted by answer.
/// The error names the line and the word.
std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text);

/// Long words with the positions at which they may be split between two lines, from `data/levels/long-words.txt`:
/// "school#yard". Without them, a cell would show long words in tiny letters.
class LongWords {
public:
    explicit LongWords(const std::string& text);
    /// Inserts "#" into a clue wherever one of its words may be split.
    std::string MarkBreaks(std::string clue) const;

private:
    std::map<std::string, std::vector<size_t>, std::less<>> breakPositions;
};

/// Estimates how many lines a clue takes in a cell at a readable size. The clue contains the marks of
/// LongWords::MarkBreaks.
int CountClueLines(std::string_view clue);
/// Returned by CountClueLines if a part of the clue is too wide for a line.
constexpr int tooManyLines = 9;

/// Selects the clues that a word may show on a board. Excludes clues that contain another answer of the same board, and
/// clues that also belong to another answer of that board.
class ClueSelector {
public:
    /// `words` must be sorted by answer.
    ClueSelector(const std::vector<CluedWord>& words, const LongWords& longWords);

    /// Reads `data/levels/off-theme.tsv`, which lists clues that do not fit the theme of their word: boards about
    /// animals avoid the clue "Hitter's need" for "bat". If a word has several themes, the line names the theme after
    /// the word, such as "bat animals". Returns the errors.
    std::vector<std::string> ReadOffThemeClues(const std::string& text);

    /// Returns, for each word of the level, the indices of the clues that it may show and that are readable in its
    /// cell. If no clue is short enough, those with the fewest lines are returned. The list of an unknown word is
    /// empty.
    std::vector<std::vector<int>> FindAllowedClues(const CrosswordLevel& level) const;

private:
    struct Clue {
        std::string text;
        std::vector<int> conflictingWords; // other words that the clue contains, or that have the same clue
        bool fitsHalfCell = false;         // whether the clue fits into half a cell
        int lines = 0;
        std::set<std::string> offThemes; // themes whose boards should avoid the clue; "" stands for all
    };
    int FindWordIndex(std::string_view answer) const;

    std::vector<std::string> answers;
    std::vector<std::vector<Clue>> clues; // the clues of each word, in the order of `answers`
};

} // namespace client
