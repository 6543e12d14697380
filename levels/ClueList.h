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

/// `data/levels/long-words.txt`: where they may be parted, "school#yard". A cell then shows them on two lines rather
/// than in tiny letters.
class LongWords {
public:
    explicit LongWords(const std::string& text);
    /// The clue with these marks.
    std::string Mark(std::string clue) const;

private:
    std::map<std::string, std::vector<size_t>, std::less<>> marks;
};

/// How many lines a clue with its marks takes in a cell, roughly, set so that one can read it.
int LinesOfClue(std::string_view clue);
/// When one of its pieces is too wide for that.
constexpr int tooManyLines = 9;

/// Which clues a word may show depends on the board: none that names another answer there, and none that would do for
/// another answer there as well.
class ClueChoice {
public:
    /// `words` are sorted by answer.
    ClueChoice(const std::vector<CluedWord>& words, const LongWords& longWords);

    /// `data/levels/off-theme.tsv`: clues that are fine, but not on a board whose theme is another sense of the word.
    /// One that belongs to two themes has a line for each, such as "bat animals". Tells what is wrong there.
    std::vector<std::string> ReadOffTheme(const std::string& text);

    /// For each word of the level the places of the clues that it may show, of those that can be read in its cell. A
    /// word that is not in the list has none.
    std::vector<std::vector<int>> On(const CrosswordLevel& level) const;

private:
    struct Clue {
        std::string text;
        std::vector<int> rivals; // numbers of the words that it names, and of those that have it too
        bool isShort = false;    // enough for half a cell
        int lines = 0;
        std::set<std::string> offThemes; // "" stands for all
    };
    int NumberOf(std::string_view answer) const;

    std::vector<std::string> answers;
    std::vector<std::vector<Clue>> clues; // by word
};

} // namespace client
