#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// A word that boards are made of, with its clues, the best one first.
struct CluedWord {
    std::string answer;
    std::vector<std::string> clues;
};

/// Reads `data/levels/clues.tsv`: a line per word, the answer and its clues separated by tabs, sorted by answer.
/// The error names the line and the word.
std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text);

/// Where long words may be split, from `data/levels/long-words.txt`: "school#yard". A cell then shows them on two lines
/// instead of in tiny letters.
class LongWords {
public:
    explicit LongWords(const std::string& text);
    /// Adds these marks to a clue.
    std::string Mark(std::string clue) const;

private:
    std::map<std::string, std::vector<size_t>, std::less<>> marks;
};

/// Estimates how many lines a marked clue takes in a cell at a readable size.
int LinesOfClue(std::string_view clue);
/// The result for a clue with a part that is too wide for a line.
constexpr int tooManyLines = 9;

/// Selects the clues that a word may show on a board. Excludes clues that contain another answer of the board, or
/// describe it equally well.
class ClueChoice {
public:
    /// `words` are sorted by answer.
    ClueChoice(const std::vector<CluedWord>& words, const LongWords& longWords);

    /// Reads `data/levels/off-theme.tsv`: clues to avoid on a board whose theme is another sense of the word. A word
    /// with two themes has a line for each, such as "bat animals". Returns the errors.
    std::vector<std::string> ReadOffTheme(const std::string& text);

    /// Returns, for each word of the level, the indices of the clues that it may show and that are readable in its
    /// cell; none for an unknown word.
    std::vector<std::vector<int>> On(const CrosswordLevel& level) const;

private:
    struct Clue {
        std::string text;
        std::vector<int> rivals; // other words that the clue contains, or that have the same clue
        bool isShort = false;    // fits into half a cell
        int lines = 0;
        std::set<std::string> offThemes; // themes whose boards should avoid the clue; "" stands for all
    };
    int NumberOf(std::string_view answer) const;

    std::vector<std::string> answers;
    std::vector<std::vector<Clue>> clues; // by word
};

} // namespace client
