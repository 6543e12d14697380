#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

Vocabulary::Vocabulary(std::vector<client::CluedWord> given)
    : words(std::move(given)), uses(words.size()), isPreferred(words.size()), clashes(words.size() * words.size()) {
    std::ranges::sort(words, {}, [](const auto& word) { return std::pair(word.answer.size(), word.answer); });
    for (int length = 0; length < int(lengths.size()); ++length) {
        const auto same =
            std::ranges::equal_range(words, size_t(length), {}, [](const auto& word) { return word.answer.size(); });
        auto& group = lengths[length];
        group.first = int(same.begin() - words.begin());
        group.all.resize((same.size() + 63) / 64);
        group.letters.resize(length);
        for (auto& place : group.letters) place.fill(WordSet(group.all.size()));
        for (size_t i = 0; i < same.size(); ++i) {
            const uint64_t bit = uint64_t(1) << i % 64;
            group.all[i / 64] |= bit;
            for (int place = 0; place < length; ++place)
                group.letters[place][same[i].answer[place] - 'a'][i / 64] |= bit;
        }
    }
}

void Vocabulary::CountUse(std::string_view answer) {
    const auto word = std::ranges::find(words, answer, &client::CluedWord::answer);
    if (word != words.end()) ++uses[word - words.begin()];
}

bool Vocabulary::Clash(int one, int other) const {
    auto& known = clashes[std::min(one, other) * words.size() + std::max(one, other)];
    if (!known)
        known =
            AreRelated(words[one].answer, words[other].answer) || !client::FindClash(words[one], words[other]).empty();
    return *known;
}

void Vocabulary::Prefer(const std::set<std::string>& answers) {
    isPreferred.assign(words.size(), false);
    for (size_t i = 0; i < words.size(); ++i) isPreferred[i] = answers.contains(words[i].answer);
}

const WordSet& Vocabulary::OfLength(int length) const { return lengths[length].all; }

const WordSet& Vocabulary::WithLetter(int length, int place, char letter) const {
    return lengths[length].letters[place][letter - 'a'];
}

bool AreRelated(std::string_view a, std::string_view b) {
    if (a.size() > b.size()) std::swap(a, b);
    if (b.starts_with(a) || (b.ends_with(a) && a.size() > 3)) return true;     // eat, eaten; self, itself
    if (a.size() > 4 && b.starts_with(a.substr(0, a.size() - 1))) return true; // bake, baker
    const auto consonants = [](std::string_view word) {
        std::string result;
        for (const char c : word)
            if (!std::string_view("aeiou").contains(c)) result += c;
        return result;
    };
    return a.size() == b.size() && a.front() == b.front() && consonants(a) == consonants(b); // sing, sang, sung
}

} // namespace boardmaker
