#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// A word that can be an answer on boards, with its clues, best first.
struct CluedWord {
    std::string answer;
    std::vector<std::string> clues;
};

/// Parses a clue list, or returns the first error in it. Each line contains an answer and its clues, separated by tabs.
/// The lines must be sorted by answer.
std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text);

/// Long words with the positions at which they may be split between two lines.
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

class ClueSelector {
public:
    /// `words` must be sorted by answer, because the other functions find words by binary search.
    ClueSelector(const std::vector<CluedWord>& words, const LongWords& longWords);

    /// Reads which clues do not fit the theme of a board. `text` is the content of `data/levels/off-theme.tsv`. Returns
    /// the errors in it.
    std::vector<std::string> ReadOffThemeClues(const std::string& text);

    /// Returns, for each word of the level, the indices of the clues that it may show.
    std::vector<std::vector<int>> FindAllowedClues(const CrosswordLevel& level) const;

private:
    struct Clue {
        std::string text;
        std::vector<int> conflictingWords; // other words that the clue contains, or that have the same clue
        bool fitsHalfCell = false;         // whether the clue can share its cell with another clue
        int lines = 0;
        std::set<std::string> offThemes; // themes whose boards should avoid the clue; "" stands for all
    };
    int FindWordIndex(std::string_view answer) const;

    std::vector<std::string> answers;
    std::vector<std::vector<Clue>> clues; // the clues of each word, in the order of `answers`
};

} // namespace client
