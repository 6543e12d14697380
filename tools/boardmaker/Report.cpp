#include "tools/boardmaker/Report.h"

#include "tools/boardmaker/Vocabulary.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace boardmaker {

namespace {

constexpr int oftenUsed = 5;
constexpr size_t enoughClues = 3;
constexpr size_t shownExamples = 40;

/// What a clue says, without the little words between.
std::vector<std::string> ContentWords(std::string_view clue) {
    std::vector<std::string> result;
    std::string word;
    for (const char c : boost::to_lower_copy(std::string(clue)) + ' ') {
        if (std::isalpha(c))
            word += c;
        else if (word.size() > 3)
            result.push_back(std::exchange(word, ""));
        else
            word.clear();
    }
    return result;
}

bool SayTheSame(std::string_view one, std::string_view other) {
    const auto others = ContentWords(other);
    return std::ranges::any_of(ContentWords(one), [&](const auto& word) {
        return std::ranges::any_of(others, [&](const auto& second) { return AreRelated(word, second); });
    });
}

/// "Chef's need": somebody's something, whatever the answer is.
std::string MouldOf(std::string_view clue) {
    static constexpr std::string_view moulds[] = {"place", "need",  "partner", "part", "job", "home",
                                                  "wear",  "thing", "want",    "gift", "one"};
    const auto owner = clue.find("'s ");
    if (owner == clue.npos) return "";
    auto thing = clue.substr(owner + 3);
    if (thing.ends_with('s')) thing.remove_suffix(1);
    return std::ranges::find(moulds, thing) == std::end(moulds) ? "" : "somebody's " + std::string(thing);
}

struct Finding {
    std::string title;
    std::vector<std::string> examples;

    std::string Text() const {
        std::string text = fmt::format("{}: {}\n", title, examples.size());
        for (const auto& example : examples | std::views::take(shownExamples)) text += "  " + example + "\n";
        return text;
    }
};

} // namespace

std::string Report(const std::vector<client::CluedWord>& words, const std::map<std::string, int>& uses) {
    std::vector<std::pair<int, const client::CluedWord*>> returning;
    Finding reworded{"Words whose clues all say the same", {}};
    std::map<std::string, int> moulds;
    size_t clues = 0;
    for (const auto& word : words) {
        const auto used = uses.find(word.answer);
        if (used != uses.end() && used->second > oftenUsed && word.clues.size() < enoughClues)
            returning.emplace_back(-used->second, &word);
        const auto saysTheSame = [&](const auto& clue) { return SayTheSame(word.clues.front(), clue); };
        if (word.clues.size() > 1 && std::ranges::all_of(word.clues | std::views::drop(1), saysTheSame))
            reworded.examples.push_back(fmt::format("{}: {}", word.answer, fmt::join(word.clues, " / ")));
        for (const auto& clue : word.clues)
            if (const auto mould = MouldOf(clue); !mould.empty()) ++moulds[mould];
        clues += word.clues.size();
    }
    std::ranges::sort(returning);
    Finding tiring{fmt::format("Words on more than {} boards with fewer than {} clues", oftenUsed, enoughClues), {}};
    for (const auto& [used, word] : returning)
        tiring.examples.push_back(fmt::format("{} on {}: {}", word->answer, -used, fmt::join(word->clues, " / ")));

    std::string text = fmt::format("{} words, {} clues, {} words on boards\n", words.size(), clues, uses.size()) +
                       tiring.Text() + reworded.Text();
    for (const auto& [mould, count] : moulds) text += fmt::format("{}: {}\n", mould, count);
    return text;
}

} // namespace boardmaker
