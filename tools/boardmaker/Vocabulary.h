#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

/// A set of word numbers of one length.
using WordSet = std::vector<uint64_t>;

/// The words that boards may use, and how often each has been used already.
class Vocabulary {
public:
    explicit Vocabulary(std::vector<client::CluedWord> words);

    const client::CluedWord& operator[](int word) const { return words[word]; }
    int Uses(int word) const { return uses[word]; }
    void CountUse(std::string_view answer);
    /// Words of a theme, which come before others as long as they were not used much more.
    void Prefer(const std::set<std::string>& answers);
    /// The lower come first.
    int Rank(int word) const { return uses[word] - (isPreferred[word] ? 6 : 0); }
    /// Whether the two can never share a board: forms of one word, or a clue of one gives the other away.
    bool Clash(int one, int other) const;

    /// All words of a length, and those with a certain letter at a certain place. Numbers start at `FirstWord`.
    const WordSet& OfLength(int length) const;
    const WordSet& WithLetter(int length, int place, char letter) const;
    int FirstWord(int length) const { return lengths[length].first; }

private:
    struct Length {
        int first = 0;
        WordSet all;
        std::vector<std::array<WordSet, 26>> letters; // by place
    };

    std::vector<client::CluedWord> words; // by length
    std::vector<int> uses;
    std::vector<bool> isPreferred;
    mutable std::vector<std::optional<bool>> clashes; // of all pairs, once somebody has asked
    std::array<Length, 16> lengths;
};

/// Whether two answers are forms of one word, or look so alike that one gives the other away.
bool AreRelated(std::string_view a, std::string_view b);

} // namespace boardmaker
