#include "levels/ClueList.h"

#include "levels/CrosswordLevel.h"

#include <boost/algorithm/string/predicate.hpp>

namespace client {

namespace {

std::string_view Singular(std::string_view word) {
    return word.size() > 3 && word.ends_with('s') ? word.substr(0, word.size() - 1) : word;
}

bool IsSameWord(std::string_view one, std::string_view other) { return boost::iequals(Singular(one), Singular(other)); }

/// Whether one word tells the other, be it as a part: "Bedroom" says "room".
bool IsPartOrWhole(std::string_view one, std::string_view other) {
    const auto shorter = Singular(one.size() < other.size() ? one : other);
    return IsSameWord(one, other) ||
           (shorter.size() > 3 && boost::icontains(one.size() < other.size() ? other : one, shorter));
}

template <class Test> bool Names(std::string_view clue, std::string_view answer, Test isIt) {
    for (std::size_t start = 0, end = 0; start < clue.size(); start = end + 1) {
        for (end = start; end < clue.size() && std::isalpha(clue[end]);) ++end;
        if (isIt(clue.substr(start, end - start), answer)) return true;
    }
    return false;
}

/// Words that are in every other clue and tell nothing.
bool IsLittleWord(std::string_view word) {
    static constexpr std::string_view words[] = {"all", "and", "any", "for", "from", "her", "how", "its", "like",
                                                 "not", "off", "one", "out", "the",  "too", "use", "you"};
    return std::ranges::find(words, word) != std::end(words);
}

std::string FindNamed(const CluedWord& word, const std::string& answer) {
    if (!IsLittleWord(answer))
        for (const auto& clue : word.clues)
            if (Names(clue, answer, IsSameWord))
                return fmt::format("\"{}\": the clue \"{}\" names \"{}\"", word.answer, clue, answer);
    return "";
}

} // namespace

std::string FindClash(const CluedWord& one, const CluedWord& other) {
    for (const auto& clue : one.clues)
        if (std::ranges::find(other.clues, clue) != other.clues.end())
            return fmt::format("\"{}\" and \"{}\" have the same clue, \"{}\"", one.answer, other.answer, clue);
    auto named = FindNamed(one, other.answer);
    return named.empty() ? FindNamed(other, one.answer) : named;
}

std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text) {
    std::vector<CluedWord> words;
    int line = 0;
    const auto fault = [&](std::string_view why) { return std::unexpected(fmt::format("line {}: {}", line, why)); };
    while (!text.empty()) {
        ++line;
        const auto end = std::min(text.find('\n'), text.size());
        CluedWord word;
        for (const auto field : std::views::split(text.substr(0, end), '\t')) {
            const std::string_view value(field.begin(), field.end());
            if (word.answer.empty())
                word.answer = value;
            else
                word.clues.emplace_back(value);
        }
        text.remove_prefix(std::min(end + 1, text.size()));

        if (word.answer.size() < 3 || !std::ranges::all_of(word.answer, [](char c) { return c >= 'a' && c <= 'z'; }))
            return fault(fmt::format("\"{}\" is not a word of lower-case letters", word.answer));
        if (word.clues.empty()) return fault(fmt::format("\"{}\" has no clue", word.answer));
        for (const auto& clue : word.clues) {
            const auto why = Names(clue, word.answer, IsPartOrWhole) ? "names the answer" : FindClueFault(clue, false);
            if (!why.empty()) return fault(fmt::format("\"{}\": the clue \"{}\" {}", word.answer, clue, why));
        }
        if (!words.empty() && words.back().answer >= word.answer)
            return fault(fmt::format("\"{}\" must come before \"{}\"", word.answer, words.back().answer));
        words.push_back(std::move(word));
    }
    return words;
}

} // namespace client
