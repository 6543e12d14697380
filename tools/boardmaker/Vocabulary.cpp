#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

Vocabulary::Vocabulary(std::vector<std::string> unsortedWords)
    : words(std::move(unsortedWords)), ranks(words.size()), clashes(words.size() * words.size()) {
    std::ranges::sort(words, {}, [](const auto& word) { return std::pair(word.size(), word); });
    for (int length = 0; length < int(lengths.size()); ++length) {
        const auto sameLength = std::ranges::equal_range(words, size_t(length), {}, &std::string::size);
        auto& group = lengths[length];
        group.first = int(sameLength.begin() - words.begin());
        group.all.resize((sameLength.size() + 63) / 64);
        group.letters.resize(length);
        for (auto& wordSets : group.letters) wordSets.fill(WordSet(group.all.size()));
        for (size_t i = 0; i < sameLength.size(); ++i) {
            const uint64_t bit = uint64_t(1) << i % 64;
            group.all[i / 64] |= bit;
            for (int position = 0; position < length; ++position)
                group.letters[position][sameLength[i][position] - 'a'][i / 64] |= bit;
        }
    }
    for (size_t one = 0; one < words.size(); ++one)
        for (size_t other = 0; other <= one; ++other)
            if (AreRelated(words[one], words[other]))
                clashes[one * words.size() + other] = clashes[other * words.size() + one] = true;
}

const WordSet& Vocabulary::OfLength(int length) const { return lengths[length].all; }

const WordSet& Vocabulary::WithLetter(int length, int position, char letter) const {
    return lengths[length].letters[position][letter - 'a'];
}

bool AreRelated(std::string_view a, std::string_view b) {
    if (a.size() > b.size()) std::swap(a, b);
    // For example "eat" and "eaten", or "self" and "itself".
    if (b.starts_with(a) || (b.ends_with(a) && a.size() > 3)) return true;
    if (a.size() > 4 && b.starts_with(a.substr(0, a.size() - 1))) return true; // for example "dance" and "dancing"
    // The remaining checks find words such as "sing", "sang" and "sung".
    if (a.size() != b.size() || a.front() != b.front()) return false;
    const auto isVowel = [](char c) { return std::string_view("aeiou").contains(c); };
    return std::ranges::equal(a | std::views::filter(std::not_fn(isVowel)),
                              b | std::views::filter(std::not_fn(isVowel)));
}

} // namespace boardmaker
