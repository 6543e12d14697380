#pragma once

namespace boardmaker {

/// A bit set of the words of one length.
using WordSet = std::vector<uint64_t>;

/// The words that boards may use, with a rank for each.
class Vocabulary {
public:
    explicit Vocabulary(std::vector<std::string> words);

    const std::string& operator[](int word) const { return words[word]; }
    /// Words with a low rank are preferred.
    double Rank(int word) const { return ranks[word]; }
    template <class RankOf> void SetRanks(RankOf rankOf) { std::ranges::transform(words, ranks.begin(), rankOf); }
    /// Whether two words are too closely related to share a board.
    bool Clash(int one, int other) const { return clashes[size_t(one) * words.size() + size_t(other)]; }

    /// Returns all words of a length, or those with a certain letter at a certain position. The first bit stands for
    /// `FirstWord`.
    const WordSet& OfLength(int length) const;
    const WordSet& WithLetter(int length, int place, char letter) const;
    int FirstWord(int length) const { return lengths[length].first; }

private:
    struct Length {
        int first = 0;
        WordSet all;
        std::vector<std::array<WordSet, 26>> letters; // by position
    };

    std::vector<std::string> words; // sorted by length
    std::vector<double> ranks;
    std::vector<bool> clashes; // for all pairs of words
    std::array<Length, 16> lengths;
};

/// Whether two answers are forms of one word, or look so alike that one gives the other away.
bool AreRelated(std::string_view a, std::string_view b);

} // namespace boardmaker
