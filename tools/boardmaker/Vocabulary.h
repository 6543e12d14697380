#pragma once

namespace boardmaker {

/// A set of word numbers of one length.
using WordSet = std::vector<uint64_t>;

/// The words that boards may use, and which of them come first.
class Vocabulary {
public:
    explicit Vocabulary(std::vector<std::string> words);

    const std::string& operator[](int word) const { return words[word]; }
    /// The lower come first.
    double Rank(int word) const { return ranks[word]; }
    template <class RankOf> void SetRanks(RankOf rankOf) { std::ranges::transform(words, ranks.begin(), rankOf); }
    /// Whether the two are related, and never share a board.
    bool Clash(int one, int other) const { return clashes[size_t(one) * words.size() + size_t(other)]; }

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

    std::vector<std::string> words; // by length
    std::vector<double> ranks;
    std::vector<bool> clashes; // of all pairs
    std::array<Length, 16> lengths;
};

/// Whether two answers are forms of one word, or look so alike that one gives the other away.
bool AreRelated(std::string_view a, std::string_view b);

} // namespace boardmaker
