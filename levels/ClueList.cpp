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

/// Whether one word gives away the other: they are equal, or one contains the other, as "bedroom" contains "room".
/// Contained words of up to three letters do not count.
bool GivesAway(std::string_view one, std::string_view other) {
    const auto shorter = Singular(one.size() < other.size() ? one : other);
    return IsSameWord(one, other) ||
           (shorter.size() > 3 && boost::icontains(one.size() < other.size() ? other : one, shorter));
}

/// Returns what all forms of a word have in common: "bakes", "baked" and "baker" are "bak".
std::string StemOf(std::string_view word) {
    const auto removeEnding = [&](std::string_view ending) {
        const bool hasEnding = word.size() >= ending.size() + 3 && word.ends_with(ending);
        if (hasEnding) word.remove_suffix(ending.size());
        return hasEnding;
    };
    if (!word.ends_with("ss")) removeEnding("s");
    for (const auto* ending : {"ing", "ed", "er", "en", "ly"})
        if (removeEnding(ending)) break;
    removeEnding("e");
    std::string stem(word);
    if (stem.ends_with('i')) stem.back() = 'y';
    if (stem.size() > 3 && stem.back() == stem[stem.size() - 2]) stem.pop_back();
    return stem;
}

/// Returns the stems of a clue's word, and of the words that it may be composed of: "shoemaker" contains "shoe".
std::set<std::string> StemsIn(std::string_view word) {
    constexpr size_t minPartLength = 4;
    std::set<std::string> stems{StemOf(word)};
    for (size_t length = minPartLength; length + 3 <= word.size(); ++length) {
        stems.insert(StemOf(word.substr(0, length)));
        stems.insert(StemOf(word.substr(word.size() - length)));
    }
    return stems;
}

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
        std::vector<size_t> positions;
        for (size_t at = 0; (at = word.find('#', at)) != word.npos; ++at) positions.push_back(at);
        breakPositions.emplace(boost::erase_all_copy(word, "#"), std::move(positions));
    }
}

std::string LongWords::MarkBreaks(std::string clue) const {
    for (size_t start = 0, end = 0; start < clue.size(); start = end + 1) {
        for (end = start; end < clue.size() && std::isalpha(clue[end]);) ++end;
        const auto word = breakPositions.find(boost::to_lower_copy(clue.substr(start, end - start)));
        if (word == breakPositions.end()) continue;
        for (const size_t breakPosition : word->second) clue.insert(start + breakPosition, 1, '#');
        end += word->second.size();
    }
    return clue;
}

int CountClueLines(std::string_view clue) {
    constexpr float lineWidth = 4.1f, space = .25f; // relative to the font size
    const auto widthOf = [](std::string_view piece) {
        float width = 0;
        for (const char c : piece)
            width += std::isalpha(c) && !strchr("iIjJ", c) ? (strchr("mMwW", c) ? .77f : .52f) : .28f;
        return width;
    };
    int lines = 1;
    float usedWidth = 0;
    for (const auto word : std::views::split(clue, ' ')) {
        const auto withBreaks = boost::replace_all_copy(std::string(std::string_view(word)), "-", "-#");
        const float wordWidth = widthOf(boost::erase_all_copy(std::string(std::string_view(word)), "#"));
        if (usedWidth > 0 && usedWidth + space + wordWidth > lineWidth) {
            ++lines;
            usedWidth = 0;
        }
        if (usedWidth > 0) usedWidth += space;
        if (usedWidth + wordWidth <= lineWidth) {
            usedWidth += wordWidth;
            continue;
        }
        for (const auto piece : std::views::split(withBreaks, '#')) { // a long word may be split at each '#'
            const float width = widthOf(std::string_view(piece));
            if (width > lineWidth) return tooManyLines;
            if (usedWidth > 0 && usedWidth + width > lineWidth) {
                ++lines;
                usedWidth = 0;
            }
            usedWidth += width;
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
            const auto lowerCaseText = boost::to_lower_copy(text);
            auto& clue = list.emplace_back(Clue{text, wordsByClue.at(lowerCaseText), FindClueFault(text, true).empty(),
                                                CountClueLines(longWords.MarkBreaks(text))});
            auto pieces = SplitWords(lowerCaseText);
            // Common words do not make a clue conflict with an answer, unless the clue consists only of them, such as
            // "Too".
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

std::vector<std::string> ClueSelector::ReadOffThemeClues(const std::string& text) {
    std::vector<std::string> faults;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string word, answer, theme, clue;
        std::getline(fields, word, '\t');
        std::istringstream(word) >> answer >> theme;
        const int wordIndex = FindWordIndex(answer);
        while (std::getline(fields, clue, '\t')) {
            std::vector<Clue> noClues, &wordClues = wordIndex < 0 ? noClues : clues[wordIndex];
            const auto found = std::ranges::find(wordClues, clue, &Clue::text);
            if (found == wordClues.end())
                faults.push_back(fmt::format("\"{}\" has no clue \"{}\"", answer, clue));
            else
                found->offThemes.insert(theme);
        }
    }
    return faults;
}

int ClueSelector::FindWordIndex(std::string_view answer) const {
    const auto found = std::ranges::lower_bound(answers, answer);
    return found == answers.end() || *found != answer ? -1 : int(found - answers.begin());
}

std::vector<std::vector<int>> ClueSelector::FindAllowedClues(const CrosswordLevel& level) const {
    std::vector<int> wordIndices;
    for (const auto& word : level.words) wordIndices.push_back(FindWordIndex(word.answer));
    const auto isOnBoard = [&](int word) { return std::ranges::find(wordIndices, word) != wordIndices.end(); };

    std::vector<std::vector<int>> allowedClues(wordIndices.size());
    for (size_t word = 0; word < wordIndices.size(); ++word) {
        if (wordIndices[word] < 0) continue;
        const auto& wordClues = clues[wordIndices[word]];
        const bool isShared = SharesClueCell(level, level.words[word]);
        int maxLines = isShared ? 2 : 4, minLines = std::numeric_limits<int>::max();
        for (int i = 0; i < int(wordClues.size()); ++i) {
            if ((isShared && !wordClues[i].fitsHalfCell) ||
                std::ranges::any_of(wordClues[i].conflictingWords, isOnBoard))
                continue;
            allowedClues[word].push_back(i);
            minLines = std::min(minLines, wordClues[i].lines);
        }
        maxLines = std::max(maxLines, minLines); // if all clues have more lines, allow the shortest ones
        std::erase_if(allowedClues[word], [&](int i) { return wordClues[i].lines > maxLines; });
        if (!level.words[word].isThemed) continue;
        const auto isOffTheme = [&](int i) {
            return wordClues[i].offThemes.contains("") || wordClues[i].offThemes.contains(level.theme);
        };
        if (!std::ranges::all_of(allowedClues[word], isOffTheme)) std::erase_if(allowedClues[word], isOffTheme);
    }
    return allowedClues;
}

std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text) {
    std::vector<CluedWord> words;
    int line = 0;
    const auto fault = [&](std::string_view reason) {
        return std::unexpected(fmt::format("line {}: {}", line, reason));
    };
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
            const bool namesAnswer =
                std::ranges::any_of(SplitWords(clue), [&](auto piece) { return GivesAway(piece, word.answer); });
            const auto reason = namesAnswer ? "names the answer" : FindClueFault(clue, false);
            if (!reason.empty()) return fault(fmt::format("\"{}\": the clue \"{}\" {}", word.answer, clue, reason));
        }
        if (!words.empty() && words.back().answer >= word.answer)
            return fault(fmt::format("\"{}\" must come before \"{}\"", word.answer, words.back().answer));
        words.push_back(std::move(word));
    }
    return words;
}

} // namespace client
