#include "tools/boardmaker/Filler.h"

namespace boardmaker {

namespace {

/// A backtracking search for words that fill a pattern. Always continues with the slot for which the fewest words are
/// possible.
class Search {
public:
    Search(const Pattern& pattern, const Vocabulary& vocabulary, Random& random)
        : slots(pattern.Slots()), vocabulary(vocabulary), random(random), grid(pattern.clues.size(), 0),
          cols(pattern.cols), chosen(slots.size(), -1) {}

    bool Fill() {
        if (++steps > maxSteps) return false;
        int best = -1, minCount = std::numeric_limits<int>::max();
        WordSet bestWords;
        for (int i = 0; i < int(slots.size()); ++i) {
            if (chosen[i] >= 0) continue;
            auto fitting = FindFittingWords(slots[i]);
            int count = 0;
            for (const auto bits : fitting) count += std::popcount(bits);
            if (count == 0) return false;
            if (count >= minCount) continue;
            best = i, minCount = count, bestWords = std::move(fitting);
        }
        if (best < 0) return true;
        for (const int word : RankCandidates(slots[best], bestWords)) {
            const std::string previousGrid = grid;
            chosen[best] = word;
            for (int i = 0; i < slots[best].length; ++i) grid[At(slots[best], i)] = vocabulary[word][i];
            if (Fill()) return true;
            chosen[best] = -1;
            grid = previousGrid;
            if (steps > maxSteps) return false;
        }
        return false;
    }

    const std::vector<Slot> slots;
    const std::vector<int>& Chosen() const { return chosen; }

private:
    static constexpr int maxSteps = 500;
    static constexpr size_t maxCandidates = 12;

    int At(const Slot& slot, int letter) const { return slot.At(letter).first * cols + slot.At(letter).second; }

    WordSet FindFittingWords(const Slot& slot) const {
        WordSet result = vocabulary.OfLength(slot.length);
        for (int i = 0; i < slot.length; ++i)
            if (const char letter = grid[At(slot, i)])
                for (size_t part = 0; part < result.size(); ++part)
                    result[part] &= vocabulary.WithLetter(slot.length, i, letter)[part];
        return result;
    }

    std::vector<int> RankCandidates(const Slot& slot, const WordSet& words) {
        std::vector<std::pair<double, int>> order;
        std::uniform_real_distribution<double> chance;
        for (size_t i = 0; i < words.size() * 64; ++i) {
            if (!(words[i / 64] >> i % 64 & 1)) continue;
            const int word = vocabulary.FirstWord(slot.length) + int(i);
            const auto clashes = [&](int other) { return other >= 0 && vocabulary.Clash(other, word); };
            // The order is slightly random, since most patterns cannot be filled if the search always tries the same
            // few words first.
            if (std::ranges::none_of(chosen, clashes))
                order.emplace_back(vocabulary.Rank(word) * (1 + chance(random) / 2) + chance(random), word);
        }
        std::ranges::sort(order);
        std::vector<int> result;
        for (const auto& [rank, word] : order | std::views::take(maxCandidates)) result.push_back(word);
        return result;
    }

    const Vocabulary& vocabulary;
    Random& random;
    std::string grid; // the letters found so far; 0 for an empty cell
    int cols;
    std::vector<int> chosen; // for each slot: index of the chosen word, or -1 for none
    int steps = 0;
};

} // namespace

std::optional<client::CrosswordLevel> FillPattern(const Pattern& pattern, const Vocabulary& vocabulary,
                                                  Random& random) {
    Search search(pattern, vocabulary, random);
    if (!search.Fill()) return std::nullopt;
    client::CrosswordLevel level{.rows = pattern.rows, .cols = pattern.cols};
    for (size_t i = 0; i < search.slots.size(); ++i) {
        const auto& slot = search.slots[i];
        level.words.push_back({.answer = vocabulary[search.Chosen()[i]],
                               .isVertical = slot.isVertical,
                               .row = slot.row,
                               .col = slot.col,
                               .hintId = int(i) + 1});
    }
    return level;
}

} // namespace boardmaker
