#pragma once

namespace client {

/// The puzzles of the word jumble in the order in which a player meets them, one a week.
struct WordJumbleData {
    /// A word and the picture that tells it. The letters at these places are kept for the phrase.
    struct Round {
        std::string word;
        std::vector<int> letterIndices;
    };
    struct Puzzle {
        std::string phraseGuess, prompt, phraseGiven, icon; // what is given stands beside what is to be found
        std::vector<Round> rounds;

        /// What is typed: the phrase without its spaces.
        std::string PhraseLetters() const;
        /// The collected letters of all rounds, in the order in which they are met.
        std::string CollectedLetters() const;
    };
    std::vector<Puzzle> puzzles;
};

/// A line for each week: `phrase|what it means|what is given|picture|aPple cOat …`, with capitals for the letters that
/// are kept. The error names the line.
std::expected<WordJumbleData, std::string> ReadWordJumbleData(std::string_view text);

/// A word that the player has met comes again after a year at the earliest.
constexpr int weeksBeforeAWordReturns = 52;

constexpr const char* wordJumbleFile = "DovraneWordLists/WordJumbleLevelData.txt";
/// Without endings, below the assets.
std::string JumbleWordPicture(std::string_view word);
std::string JumblePhrasePicture(std::string_view icon);

/// Checks the weeks of a language and the pictures that they name, and writes what the game reads into the content.
/// Gives all that is wrong; then nothing was written.
std::vector<std::string> PackWordJumble(const std::filesystem::path& words, const std::filesystem::path& assets,
                                        const std::filesystem::path& content);

} // namespace client
