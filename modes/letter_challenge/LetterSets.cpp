#include "modes/letter_challenge/LetterSets.h"

namespace client {

std::vector<DailyChallengeLetterSet> ReadLetterSets(std::string_view text) {
    constexpr std::array<size_t, 6> lengths{7, 7, 6, 5, 5, 5};
    std::vector<DailyChallengeLetterSet> sets;
    for (const auto line : std::views::split(text, '\n')) {
        std::vector<std::string> fields;
        for (const auto field : std::views::split(line, ','))
            fields.emplace_back(std::string_view(field.begin(), field.end()));
        if (std::ranges::equal(fields, lengths, {}, &std::string::size))
            sets.push_back({fields[0], fields[1], fields[2], {fields[3], fields[4], fields[5]}});
    }
    return sets;
}

} // namespace client
