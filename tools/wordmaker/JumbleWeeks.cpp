#include "JumbleWeeks.h"

#include "modes/word_jumble/WordJumbleData.h"

namespace {

constexpr int wordsInAWeek = 6, maxLetters = 4; // maximum letters that one word provides for the phrase
constexpr int tries = 2'000'000;

struct Word {
    std::string text;
    int firstWeek = 0; // the earliest week in which the word may appear
};

struct Week {
    int number = 0;
    std::string texts; // texts of the week, which must not contain its words
    std::array<int, 26> neededLetters{};
    std::vector<Word> words;
};

std::array<int, 26> CountLetters(std::string_view text) {
    std::array<int, 26> counts{};
    for (const char c : text)
        if (c >= 'a' && c <= 'z') ++counts[size_t(c - 'a')];
    return counts;
}

/// Counts the letters of the phrase that no word provides, and the words that provide none. Words that repeat too early
/// or that the week's texts give away count 10.
int Lacking(const Week& week) {
    if (week.texts.empty()) return 0;
    std::array<int, 26> there{};
    int lacking = 0;
    for (const auto& [word, firstWeek] : week.words) {
        const auto counts = CountLetters(word);
        bool hasNone = true;
        for (size_t i = 0; i < there.size(); ++i) {
            there[i] += counts[i];
            hasNone &= counts[i] == 0 || week.neededLetters[i] == 0;
        }
        lacking += hasNone;
        if (firstWeek > week.number || week.texts.contains(word.substr(0, word.size() - 1))) lacking += 10;
    }
    for (size_t i = 0; i < there.size(); ++i) lacking += std::max(week.neededLetters[i] - there[i], 0);
    return lacking;
}

/// Marks the letters of the phrase as capitals, the rarest first. Returns false unless each word provides a letter.
bool MarkLetters(Week& week, std::mt19937& dice) {
    for (int attempt = 0; attempt < 200; ++attempt) {
        auto words = week.words;
        std::vector<int> given(words.size());
        std::string letters;
        for (size_t i = 0; i < week.neededLetters.size(); ++i)
            letters.append(size_t(week.neededLetters[i]), char('a' + i));
        std::ranges::shuffle(letters, dice);
        const auto holders = [&](char letter) {
            return std::ranges::count_if(words, [&](const auto& word) { return word.text.contains(letter); });
        };
        std::ranges::stable_sort(letters, {}, holders);
        const bool fits = std::ranges::all_of(letters, [&](char letter) {
            int best = -1;
            for (int i = 0; i < int(words.size()); ++i)
                if (words[i].text.contains(letter) && given[i] < maxLetters && (best < 0 || given[i] < given[best]))
                    best = i;
            if (best < 0) return false;
            std::string& word = words[best].text;
            std::vector<size_t> places;
            for (size_t i = 0; i < word.size(); ++i)
                if (word[i] == letter) places.push_back(i);
            char& marked = word[places[dice() % places.size()]];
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
    std::vector<Week> weeks;
    std::map<std::string, int> firstWeeks;
    for (int number = 0; number < int(lines.size()); ++number) {
        const std::string& line = lines[size_t(number)];
        const size_t wordsBegin = line.rfind('|') + 1;
        for (const auto word : std::views::split(std::string_view(line).substr(wordsBegin), ' '))
            firstWeeks[ToSmall({word.begin(), word.end()})] = number + client::minWeeksBetweenRepeats;
        if (wordsBegin < line.size()) continue;
        if (!weeks.empty() && number - weeks.front().number >= client::minWeeksBetweenRepeats) continue;
        Week& week = weeks.emplace_back(number, ToSmall(line), CountLetters(line.substr(0, line.find('|'))));
        std::erase(week.texts, ' ');
    }
    std::vector<Word> words;
    for (const auto& file : std::filesystem::directory_iterator(pictures))
        if (file.path().extension() == ".svg")
            words.emplace_back(file.path().stem().string(), firstWeeks[file.path().stem().string()]);

    // Distributes the words over the weeks, the longest unused ones first, and then swaps words as long as that helps.
    // An extra week at the end holds the words that are left over.
    std::mt19937 dice(unsigned(lines.size()));
    std::ranges::sort(words, {}, &Word::text);
    std::ranges::shuffle(words, dice);
    std::ranges::stable_sort(words, std::greater(), &Word::firstWeek);
    while (weeks.size() * wordsInAWeek > words.size()) weeks.pop_back();
    for (int i = 0; i < wordsInAWeek; ++i)
        for (Week& week : weeks) {
            week.words.push_back(std::move(words.back()));
            words.pop_back();
        }
    weeks.emplace_back().words = std::move(words);
    for (int i = 0; i < tries && weeks.size() > 1; ++i) {
        Week& one = weeks[dice() % (weeks.size() - 1)];
        const int before = Lacking(one);
        if (before == 0) continue;
        Week& other = weeks[dice() % weeks.size()];
        if (&one == &other || other.words.empty()) continue;
        const int all = before + Lacking(other);
        Word &mine = one.words[dice() % one.words.size()], &theirs = other.words[dice() % other.words.size()];
        std::swap(mine, theirs);
        // Sometimes accepts a worse state, to escape a local optimum.
        if (Lacking(one) + Lacking(other) > all + (dice() % 300 == 0)) std::swap(mine, theirs);
    }

    int found = 0;
    weeks.pop_back();
    for (Week& week : weeks) {
        std::ranges::stable_sort(week.words, {}, [](const Word& word) { return word.text.size(); }); // longest last
        if (Lacking(week) > 0 || !MarkLetters(week, dice)) continue;
        std::string& line = lines[size_t(week.number)];
        for (const auto& word : week.words) line += (line.ends_with('|') ? "" : " ") + word.text;
        ++found;
    }
    return found;
}
