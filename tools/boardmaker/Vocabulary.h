#pragma once

namespace boardmaker {

/// A set of words of the same length, with one bit for each word.
using WordSet = std::vector<uint64_t>;

/// The words that may be used on boards. Each word has a rank; words with a low rank are preferred.
class Vocabulary {
public:
    explicit Vocabulary(std::vector<std::string> words);

    const std::string& operator[](int word) const { return words[word]; }
    double Rank(int word) const { return ranks[word]; }
    template <class RankOf> void SetRanks(RankOf rankOf) { std::ranges::transform(words, ranks.begin(), rankOf); }
    /// Whether two words must not be on the same board, since they are too closely related.
    bool Clash(int one, int other) const { return clashes[size_t(one) * words.size() + size_t(other)]; }

    /// Returns the set of all words of this length. Its first bit stands for the word with the index
    /// `FirstWord(length)`, the next bit for the following word.
    const WordSet& OfLength(int length) const;
    const WordSet& WithLetter(int length, int position, char letter) const;
    int FirstWord(int length) const { return lengths[length].first; }

private:
    struct Length {
        int first = 0;
        WordSet all;
        std::vector<std::array<WordSet, 26>> letters; // letters[position][letter]: the words with that letter there
    };

    std::vector<std::string> words; // sorted by length
    std::vector<double> ranks;
    std::vector<bool> clashes; // for all pairs of words: whether they are too closely related
    std::array<Length, 16> lengths;
};

/// Whether two words are forms of the same word, or so similar that one would reveal the other.
bool AreRelated(std::string_view a, std::string_view b);

} // namespace boardmaker
