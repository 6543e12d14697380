#include "levels/ClueList.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/replace.hpp>

namespace client {

namespace {

std::string_view Singular(std::string_view word) {
    return word.size() > 3 && word.ends_with('s') ? word.substr(0, word.size() - 1) : word;
}

bool IsSameWord(std::string_view one, std::string_view other) { return boost::iequals(Singular(one), Singular(other)); }

/// Whether one word gives away the other, even as a part of it: "bedroom" and "room".
bool GivesAway(std::string_view one, std::string_view other) {
    const auto shorter = Singular(one.size() < other.size() ? one : other);
    return IsSameWord(one, other) ||
           (shorter.size() > 3 && boost::icontains(one.size() < other.size() ? other : one, shorter));
}

/// Returns what all forms of a word have in common: "bakes", "baked" and "baker" are "bak".
std::string StemOf(std::string_view word) {
    const auto drop = [&](std::string_view ending) {
        const bool hasEnding = word.size() >= ending.size() + 3 && word.ends_with(ending);
        if (hasEnding) word.remove_suffix(ending.size());
        return hasEnding;
    };
    if (!word.ends_with("ss")) drop("s");
    for (const auto* ending : {"ing", "ed", "er", "en", "ly"})
        if (drop(ending)) break;
    drop("e");
    std::string stem(word);
    if (stem.ends_with('i')) stem.back() = 'y';
    if (stem.size() > 3 && stem.back() == stem[stem.size() - 2]) stem.pop_back();
    return stem;
}

/// Returns the stems of a clue's word, and of the words that it may be composed of: "shoemaker" contains "shoe".
std::set<std::string> StemsIn(std::string_view word) {
    constexpr size_t shortest = 4;
    std::set<std::string> stems{StemOf(word)};
    for (size_t length = shortest; length + 3 <= word.size(); ++length) {
        stems.insert(StemOf(word.substr(0, length)));
        stems.insert(StemOf(word.substr(word.size() - length)));
    }
    return stems;
}

/// Splits a clue into words.
std::vector<std::string_view> SplitWords(std::string_view clue) {
    std::vector<std::string_view> pieces;
    for (std::size_t start = 0, end = 0; start < clue.size(); start = end + 1) {
        for (end = start; end < clue.size() && std::isalpha(clue[end]);) ++end;
        if (end > start) pieces.push_back(clue.substr(start, end - start));
    }
    return pieces;
}

/// Whether the word is so common in clues that it does not give away an answer.
bool IsStopWord(std::string_view word) {
    static constexpr std::string_view words[] = {"all", "and", "any", "for", "from", "her", "how", "its", "like",
                                                 "not", "off", "one", "out", "the",  "too", "use", "you"};
    return std::ranges::find(words, word) != std::end(words);
}

} // namespace

LongWords::LongWords(const std::string& text) {
    std::istringstream lines(text);
    for (std::string word; lines >> word;) {
        std::vector<size_t> places;
        for (size_t at = 0; (at = word.find('#', at)) != word.npos; ++at) places.push_back(at);
        marks.emplace(boost::erase_all_copy(word, "#"), std::move(places));
    }
}

std::string LongWords::Mark(std::string clue) const {
    for (size_t start = 0, end = 0; start < clue.size(); start = end + 1) {
        for (end = start; end < clue.size() && std::isalpha(clue[end]);) ++end;
        const auto word = marks.find(boost::to_lower_copy(clue.substr(start, end - start)));
        if (word == marks.end()) continue;
        for (const size_t mark : word->second) clue.insert(start + mark, 1, '#');
        end += word->second.size();
    }
    return clue;
}

int CountClueLines(std::string_view clue) {
    constexpr float line = 4.1f, space = .25f; // relative to the font size
    const auto widthOf = [](std::string_view piece) {
        float width = 0;
        for (const char c : piece)
            width += std::isalpha(c) && !strchr("iIjJ", c) ? (strchr("mMwW", c) ? .77f : .52f) : .28f;
        return width;
    };
    int lines = 1;
    float used = 0;
    for (const auto word : std::views::split(clue, ' ')) {
        const auto parted = boost::replace_all_copy(std::string(std::string_view(word)), "-", "-#");
        const float whole = widthOf(boost::erase_all_copy(std::string(std::string_view(word)), "#"));
        if (used > 0 && used + space + whole > line) {
            ++lines;
            used = 0;
        }
        if (used > 0) used += space;
        if (used + whole <= line) {
            used += whole;
            continue;
        }
        for (const auto piece : std::views::split(parted, '#')) { // a long word may be split at its marks
            const float width = widthOf(std::string_view(piece));
            if (width > line) return tooManyLines;
            if (used > 0 && used + width > line) {
                ++lines;
                used = 0;
            }
            used += width;
        }
    }
    return lines;
}

ClueSelector::ClueSelector(const std::vector<CluedWord>& words, const LongWords& longWords) {
    std::unordered_map<std::string, std::vector<int>> wordsByStem, wordsByClue; // indices of words
    for (int i = 0; i < int(words.size()); ++i) {
        answers.push_back(words[i].answer);
        wordsByStem[StemOf(words[i].answer)].push_back(i);
        for (const auto& clue : words[i].clues) wordsByClue[boost::to_lower_copy(clue)].push_back(i);
    }
    for (int i = 0; i < int(words.size()); ++i) {
        auto& list = clues.emplace_back();
        for (const auto& text : words[i].clues) {
            const auto lower = boost::to_lower_copy(text);
            auto& clue = list.emplace_back(Clue{text, wordsByClue.at(lower), FindClueFault(text, true).empty(),
                                                CountClueLines(longWords.Mark(text))});
            auto pieces = SplitWords(lower);
            // If a clue consists only of such words, such as "Too", they are kept.
            if (!std::ranges::all_of(pieces, IsStopWord)) std::erase_if(pieces, IsStopWord);
            for (const auto piece : pieces)
                for (const auto& stem : StemsIn(piece))
                    if (const auto found = wordsByStem.find(stem); found != wordsByStem.end())
                        clue.conflictingWords.insert(clue.conflictingWords.end(), found->second.begin(),
                                                     found->second.end());
            std::erase(clue.conflictingWords, i);
        }
    }
}

std::vector<std::string> ClueSelector::ReadOffTheme(const std::string& text) {
    std::vector<std::string> faults;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string word, answer, theme, clue;
        std::getline(fields, word, '\t');
        std::istringstream(word) >> answer >> theme;
        const int number = IndexOf(answer);
        while (std::getline(fields, clue, '\t')) {
            std::vector<Clue> none, &all = number < 0 ? none : clues[number];
            const auto found = std::ranges::find(all, clue, &Clue::text);
            if (found == all.end())
                faults.push_back(fmt::format("\"{}\" has no clue \"{}\"", answer, clue));
            else
                found->offThemes.insert(theme);
        }
    }
    return faults;
}

int ClueSelector::IndexOf(std::string_view answer) const {
    const auto found = std::ranges::lower_bound(answers, answer);
    return found == answers.end() || *found != answer ? -1 : int(found - answers.begin());
}

std::vector<std::vector<int>> ClueSelector::ChooseFor(const CrosswordLevel& level) const {
    std::vector<int> numbers;
    for (const auto& word : level.words) numbers.push_back(IndexOf(word.answer));
    const auto isOnBoard = [&](int word) { return std::ranges::find(numbers, word) != numbers.end(); };

    std::vector<std::vector<int>> choice(numbers.size());
    for (size_t word = 0; word < numbers.size(); ++word) {
        if (numbers[word] < 0) continue;
        const auto& all = clues[numbers[word]];
        const bool isShared = SharesClueCell(level, level.words[word]);
        int maxLines = isShared ? 2 : 4, minLines = std::numeric_limits<int>::max();
        for (int i = 0; i < int(all.size()); ++i) {
            if ((isShared && !all[i].isShort) || std::ranges::any_of(all[i].conflictingWords, isOnBoard)) continue;
            choice[word].push_back(i);
            minLines = std::min(minLines, all[i].lines);
        }
        maxLines = std::max(maxLines, minLines); // if no clue fits, allow the shortest ones
        std::erase_if(choice[word], [&](int i) { return all[i].lines > maxLines; });
        if (!level.words[word].isThemed) continue;
        const auto isOff = [&](int i) {
            return all[i].offThemes.contains("") || all[i].offThemes.contains(level.theme);
        };
        if (!std::ranges::all_of(choice[word], isOff)) std::erase_if(choice[word], isOff);
    }
    return choice;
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
            const bool isNamed =
                std::ranges::any_of(SplitWords(clue), [&](auto piece) { return GivesAway(piece, word.answer); });
            const auto why = isNamed ? "names the answer" : FindClueFault(clue, false);
            if (!why.empty()) return fault(fmt::format("\"{}\": the clue \"{}\" {}", word.answer, clue, why));
        }
        if (!words.empty() && words.back().answer >= word.answer)
            return fault(fmt::format("\"{}\" must come before \"{}\"", word.answer, words.back().answer));
        words.push_back(std::move(word));
    }
    return words;
}

} // namespace client
