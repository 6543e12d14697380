#pragma once

namespace client {

/// The puzzles of the word jumble, one a week, in the order in which each player gets them.
struct WordJumbleData {
    /// A word, and the positions of the letters that are kept for the phrase.
    struct Round {
        std::string word;
        std::vector<int> letterIndices;
    };
    struct Puzzle {
        std::string phraseGuess, prompt, phraseGiven, icon; // phraseGiven is shown beside the phrase to guess
        std::vector<Round> rounds;

        /// Returns the phrase without its spaces, as it is typed.
        std::string PhraseLetters() const;
        /// Returns the letters that all rounds give, in order.
        std::string CollectedLetters() const;
    };
    std::vector<Puzzle> puzzles;
};

/// Parses a line for each week: `phrase|prompt|given part|picture|aPple cOat …`, with capitals for the letters that are
/// kept. The error names the line.
std::expected<WordJumbleData, std::string> ReadWordJumbleData(std::string_view text);

/// A word may return after a year at the earliest.
constexpr int minWeeksBetweenRepeats = 52;

constexpr const char* wordJumbleFile = "DovraneWordLists/WordJumbleLevelData.txt";
/// Return paths below `assets`, without extension.
std::string JumbleWordPicture(std::string_view word);
std::string JumblePhrasePicture(std::string_view icon);

/// Validates a language's weeks and their pictures, and writes them into the content. Returns all errors; if there are
/// any, writes nothing.
std::vector<std::string> PackWordJumble(const std::filesystem::path& words, const std::filesystem::path& assets,
                                        const std::filesystem::path& content);

} // namespace client
