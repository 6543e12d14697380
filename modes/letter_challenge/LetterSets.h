#pragma once

namespace client {

/// The letters of one challenge, and the words to find with them.
struct DailyChallengeLetterSet {
    std::string Letters, Word7, Word6;
    std::array<std::string, 3> Word5;

    /// Returns the words in the order of the slots on the screen: first the three words of five letters, then the
    /// longer ones.
    std::vector<std::string> Words() const { return {Word5[0], Word5[1], Word5[2], Word6, Word7}; }
};

/// Parses letter sets, one per line. Each line contains the seven letters, then the words, the longest first, separated
/// by commas.
std::vector<DailyChallengeLetterSet> ReadLetterSets(std::string_view text);

/// Whether the word can be spelt with these letters, each used at most once.
inline bool CanBeSpelled(std::string_view word, std::string letters) {
    return std::ranges::all_of(word, [&](char letter) {
        const size_t index = letters.find(letter);
        if (index != letters.npos) letters[index] = '.';
        return index != letters.npos;
    });
}

constexpr const char* letterSetFile = "DovraneWordLists/dailyChallengeLettersV2.txt";
constexpr const char* dictionaryFile = "DovraneWordLists/dawg.bin"; // a word graph of all accepted words

/// Checks the letter sets and the dictionary in the folder `words`, and writes them to the folder `content`. Returns
/// all errors. If the input is invalid, writes nothing.
std::vector<std::string> PackLetterChallenge(const std::filesystem::path& words, const std::filesystem::path& content);

} // namespace client
