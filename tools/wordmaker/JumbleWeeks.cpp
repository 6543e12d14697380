#include "JumbleWeeks.h"

#include "modes/word_jumble/WordJumbleData.h"

namespace {

/// Number of words in a week, and maximum number of letters that the week's phrase takes from one word.
constexpr int wordsInAWeek = 6, maxLetters = 4;
constexpr int maxSwaps = 2'000'000;

struct Word {
    std::string text;
    int firstWeek = 0; // the earliest week in which the word may appear
};

struct Week {
    int number = 0;
    std::string texts; // the phrase and the other texts of the week; no word of the week may occur in them
    std::array<int, 26> neededLetters{};
    std::vector<Word> words;
};

std::array<int, 26> CountLetters(std::string_view text) {
    std::array<int, 26> counts{};
    for (const char c : text)
        if (c >= 'a' && c <= 'z') ++counts[size_t(c - 'a')];
    return counts;
}

/// Returns a penalty for what is wrong with the words of a week, such as letters that the phrase needs but no word
/// contains. Returns 0 if the words can be used.
int PenaltyOf(const Week& week) {
    if (week.texts.empty()) return 0;
    std::array<int, 26> provided{};
    int missing = 0;
    for (const auto& [word, firstWeek] : week.words) {
        const auto counts = CountLetters(word);
        bool hasNone = true;
        for (size_t i = 0; i < provided.size(); ++i) {
            provided[i] += counts[i];
            hasNone &= counts[i] == 0 || week.neededLetters[i] == 0;
        }
        missing += hasNone;
        if (firstWeek > week.number || week.texts.contains(word.substr(0, word.size() - 1))) missing += 10;
    }
    for (size_t i = 0; i < provided.size(); ++i) missing += std::max(week.neededLetters[i] - provided[i], 0);
    return missing;
}

/// Marks the letters that form the phrase, by changing them to upper case in the week's words. Returns false if no
/// choice of letters was found.
bool MarkLetters(Week& week, std::mt19937& random) {
    for (int attempt = 0; attempt < 200; ++attempt) {
        auto words = week.words;
        std::vector<int> markedLetters(words.size());
        std::string letters;
        for (size_t i = 0; i < week.neededLetters.size(); ++i)
            letters.append(size_t(week.neededLetters[i]), char('a' + i));
        std::ranges::shuffle(letters, random);
        const auto countWordsWith = [&](char letter) {
            return std::ranges::count_if(words, [&](const auto& word) { return word.text.contains(letter); });
        };
        std::ranges::stable_sort(letters, {}, countWordsWith);
        const bool isPossible = std::ranges::all_of(letters, [&](char letter) {
            int best = -1;
            for (int i = 0; i < int(words.size()); ++i)
                if (words[i].text.contains(letter) && markedLetters[i] < maxLetters &&
                    (best < 0 || markedLetters[i] < markedLetters[best]))
                    best = i;
            if (best < 0) return false;
            std::string& word = words[best].text;
            std::vector<size_t> positions;
            for (size_t i = 0; i < word.size(); ++i)
                if (word[i] == letter) positions.push_back(i);
            char& marked = word[positions[random() % positions.size()]];
            marked = char(marked - 'a' + 'A');
            ++markedLetters[best];
            return true;
        });
        if (!isPossible || std::ranges::find(markedLetters, 0) != markedLetters.end()) continue;
        week.words = std::move(words);
        return true;
    }
    return false;
}

std::string ToLower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}

} // namespace

int AddJumbleWords(std::vector<std::string>& lines, const std::filesystem::path& pictures) {
    std::vector<Week> weeks;
    std::map<std::string, int> firstWeeks;
    for (int number = 0; number < int(lines.size()); ++number) {
        const std::string& line = lines[size_t(number)];
        const size_t wordsBegin = line.rfind('|') + 1;
        for (const auto word : std::views::split(std::string_view(line).substr(wordsBegin), ' '))
            firstWeeks[ToLower({word.begin(), word.end()})] = number + client::minWeeksBetweenRepeats;
        if (wordsBegin < line.size()) continue;
        if (!weeks.empty() && number - weeks.front().number >= client::minWeeksBetweenRepeats) continue;
        Week& week = weeks.emplace_back(number, ToLower(line), CountLetters(line.substr(0, line.find('|'))));
        std::erase(week.texts, ' ');
    }
    std::vector<Word> words;
    for (const auto& file : std::filesystem::directory_iterator(pictures))
        if (file.path().extension() == ".svg")
            words.emplace_back(file.path().stem().string(), firstWeeks[file.path().stem().string()]);

    // Distributes the words among the weeks. An additional week at the end holds the words that are left over.
    std::mt19937 random(unsigned(lines.size()));
    std::ranges::sort(words, {}, &Word::text);
    std::ranges::shuffle(words, random);
    std::ranges::stable_sort(words, std::greater(), &Word::firstWeek);
    while (weeks.size() * wordsInAWeek > words.size()) weeks.pop_back();
    for (int i = 0; i < wordsInAWeek; ++i)
        for (Week& week : weeks) {
            week.words.push_back(std::move(words.back()));
            words.pop_back();
        }
    weeks.emplace_back().words = std::move(words);
    for (int i = 0; i < maxSwaps && weeks.size() > 1; ++i) {
        Week& one = weeks[random() % (weeks.size() - 1)];
        const int missingInOne = PenaltyOf(one);
        if (missingInOne == 0) continue;
        Week& other = weeks[random() % weeks.size()];
        if (&one == &other || other.words.empty()) continue;
        const int missingBefore = missingInOne + PenaltyOf(other);
        Word &mine = one.words[random() % one.words.size()], &theirs = other.words[random() % other.words.size()];
        std::swap(mine, theirs);
        // Sometimes accepts a worse result, so that the search does not get stuck in a local optimum.
        if (PenaltyOf(one) + PenaltyOf(other) > missingBefore + (random() % 300 == 0)) std::swap(mine, theirs);
    }

    int completedWeeks = 0;
    weeks.pop_back();
    for (Week& week : weeks) {
        // Sorts the words by length, so that the week begins with the shortest one.
        std::ranges::stable_sort(week.words, {}, [](const Word& word) { return word.text.size(); });
        if (PenaltyOf(week) > 0 || !MarkLetters(week, random)) continue;
        std::string& line = lines[size_t(week.number)];
        for (const auto& word : week.words) line += (line.ends_with('|') ? "" : " ") + word.text;
        ++completedWeeks;
    }
    return completedWeeks;
}
