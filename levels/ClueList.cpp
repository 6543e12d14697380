#include "levels/ClueList.h"

#include "levels/CrosswordLevel.h"

namespace client {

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
        for (const auto& clue : word.clues)
            if (const auto why = FindClueFault(clue, false); !why.empty())
                return fault(fmt::format("\"{}\": the clue \"{}\" {}", word.answer, clue, why));
        if (!words.empty() && words.back().answer >= word.answer)
            return fault(fmt::format("\"{}\" must come before \"{}\"", word.answer, words.back().answer));
        words.push_back(std::move(word));
    }
    return words;
}

} // namespace client
