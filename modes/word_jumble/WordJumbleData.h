#pragma once

namespace client {

/// The puzzles of the word jumble. Each player gets one puzzle a week, in this order.
struct WordJumbleData {
    /// A word, and the positions of those letters that the player collects for the phrase.
    struct Round {
        std::string word;
        std::vector<int> letterIndices;
    };
    struct Puzzle {
        // phraseGuess: the part of the phrase that the player types. phraseGiven: the part that is shown from the
        // start.
        std::string phraseGuess, prompt, phraseGiven, icon;
        std::vector<Round> rounds;

        /// Returns the phrase that the player types, without spaces.
        std::string PhraseLetters() const;
        /// Returns the letters that the player can collect, in the order of the words.
        std::string LettersToCollect() const;
    };
    std::vector<Puzzle> puzzles;
};

/// Parses lines such as `phrase|prompt|given part|picture|aPple cOat …`, in which capitals mark the letters to collect.
std::expected<WordJumbleData, std::string> ReadWordJumbleData(std::string_view text);

/// The same word may appear again only after this number of weeks.
constexpr int minWeeksBetweenRepeats = 52;

constexpr const char* wordJumbleFile = "DovraneWordLists/WordJumbleLevelData.txt";
/// Returns the path of the picture for a word, relative to `assets` and without file extension.
std::string JumbleWordPicture(std::string_view word);
std::string JumblePhrasePicture(std::string_view icon);

/// Validates the puzzles of a language and their pictures, and writes the puzzles into the folder `content`. Returns
/// all errors; if the input is invalid, writes nothing.
std::vector<std::string> PackWordJumble(const std::filesystem::path& words, const std::filesystem::path& assets,
                                        const std::filesystem::path& content);

} // namespace client
