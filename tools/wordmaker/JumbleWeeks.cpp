#include "JumbleWeeks.h"

namespace {

constexpr int wordsInAWeek = 6, mostLetters = 4; // that one word gives to the phrase
constexpr int tries = 2'000'000;

struct Week {
    std::string phrase;
    std::array<int, 26> wanted{};
    std::vector<std::string> words;
};

std::array<int, 26> CountLetters(std::string_view text) {
    std::array<int, 26> counts{};
    for (const char c : text)
        if (c >= 'a' && c <= 'z') ++counts[size_t(c - 'a')];
    return counts;
}

/// How many letters of the phrase stand in none of its words, and how many words have nothing to give. A word that the
/// phrase names would give it away.
int Lacking(const Week& week) {
    std::array<int, 26> there{};
    int lacking = 0;
    for (const auto& word : week.words) {
        const auto counts = CountLetters(word);
        bool hasNone = !week.phrase.empty();
        for (size_t i = 0; i < there.size(); ++i) {
            there[i] += counts[i];
            hasNone &= counts[i] == 0 || week.wanted[i] == 0;
        }
        lacking += hasNone;
        if (week.phrase.contains(word.substr(0, word.size() - 1))) lacking += 10;
    }
    for (size_t i = 0; i < there.size(); ++i) lacking += std::max(week.wanted[i] - there[i], 0);
    return lacking;
}

/// Marks the letters with capitals, the rarest first, and each word gives at least one.
bool MarkLetters(Week& week, std::mt19937& dice) {
    for (int attempt = 0; attempt < 200; ++attempt) {
        auto words = week.words;
        std::vector<int> given(words.size());
        std::string letters;
        for (size_t i = 0; i < week.wanted.size(); ++i) letters.append(size_t(week.wanted[i]), char('a' + i));
        std::ranges::shuffle(letters, dice);
        const auto holders = [&](char letter) {
            return std::ranges::count_if(words, [&](const auto& word) { return word.contains(letter); });
        };
        std::ranges::stable_sort(letters, {}, holders);
        const bool fits = std::ranges::all_of(letters, [&](char letter) {
            int best = -1;
            for (int i = 0; i < int(words.size()); ++i)
                if (words[i].contains(letter) && given[i] < mostLetters && (best < 0 || given[i] < given[best]))
                    best = i;
            if (best < 0) return false;
            std::vector<size_t> places;
            for (size_t i = 0; i < words[best].size(); ++i)
                if (words[best][i] == letter) places.push_back(i);
            char& marked = words[best][places[dice() % places.size()]];
            marked = char(marked - 'a' + 'A');
            ++given[best];
            return true;
        });
        if (!fits || std::ranges::find(given, 0) != given.end()) continue;
        week.words = std::move(words);
        return true;
    }
    return false;
}

std::string ToSmall(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}

} // namespace

int FindJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures) {
    std::set<std::string> free;
    for (const auto& file : std::filesystem::directory_iterator(pictures))
        if (file.path().extension() == ".svg") free.insert(file.path().stem().string());
    std::vector<std::string*> open;
    for (auto& line : lines) {
        const auto words = line.substr(line.rfind('|') + 1);
        if (words.empty()) open.push_back(&line);
        for (const auto word : std::views::split(words, ' ')) free.erase(ToSmall({word.begin(), word.end()}));
    }

    // Words lie in the weeks at random and are exchanged as long as that helps. What is left over lies in a last one
    // that wants nothing.
    std::mt19937 dice(unsigned(lines.size()));
    std::vector<std::string> words(free.begin(), free.end());
    std::ranges::shuffle(words, dice);
    while (!open.empty() && open.size() * wordsInAWeek > words.size()) open.pop_back();
    std::vector<Week> weeks;
    for (const auto* line : open) {
        Week& week = weeks.emplace_back();
        week.phrase = line->substr(0, line->find('|'));
        std::erase(week.phrase, ' ');
        week.wanted = CountLetters(week.phrase);
        week.words = {words.end() - wordsInAWeek, words.end()};
        words.resize(words.size() - wordsInAWeek);
    }
    weeks.emplace_back().words = std::move(words);
    for (int i = 0; i < tries && weeks.size() > 1; ++i) {
        Week& one = weeks[dice() % (weeks.size() - 1)];
        const int before = Lacking(one);
        if (before == 0) continue;
        Week& other = weeks[dice() % weeks.size()];
        if (&one == &other || other.words.empty()) continue;
        const int all = before + Lacking(other);
        std::string &mine = one.words[dice() % one.words.size()], &theirs = other.words[dice() % other.words.size()];
        std::swap(mine, theirs);
        // Now and then a step back, or the last weeks never find theirs.
        if (Lacking(one) + Lacking(other) > all + (dice() % 300 == 0)) std::swap(mine, theirs);
    }

    int missing = int(std::ranges::count_if(lines, [](const auto& line) { return line.ends_with('|'); }));
    for (size_t i = 0; i < open.size(); ++i) {
        Week& week = weeks[i];
        std::ranges::stable_sort(week.words, {}, &std::string::size); // the days grow harder
        if (Lacking(week) > 0 || !MarkLetters(week, dice)) continue;
        *open[i] += fmt::format("{}", fmt::join(week.words, " "));
        --missing;
    }
    return missing;
}
