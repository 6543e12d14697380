// Generates the word lists of the daily word games. Run it by hand, review every new answer, add unsuitable ones to
// `struck.txt` and run it again:
//   wordmaker data/words/en-US assets/Art/Jumble [/usr/share/dict/scowl /usr/share/wordnet]
// Each day uses the next line of the answers, so new answers are appended, in random order. Strike only new answers:
// if an old one is removed, all later answers move to another day. `refused.txt` lists words that players cannot enter.
// `added.txt` lists words that players can enter although the sources lack them.
//
// To add a phrase to the word jumble, append a line to `jumble_weeks.txt` that ends with "|", such as
// "piece of cake|Something very easy||birthday-cake|". The tool adds the words, which are the file names of pictures.
//
// The sources are the Debian packages scowl, wordnet-base and wordnet-sense-index.
#include "JumbleWeeks.h"

#include "modes/letter_challenge/LetterSets.h"

namespace {

namespace fs = std::filesystem;
using Words = std::set<std::string>;

constexpr size_t wordLength = 5;
constexpr size_t letterSetCount = 365; // one for each day of a year

std::vector<std::string> ReadLines(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) lines.push_back(std::move(line));
    return lines;
}

std::vector<std::string> ReadLinesIfExists(const fs::path& path) {
    return fs::exists(path) ? ReadLines(path) : std::vector<std::string>{};
}

void WriteLines(const fs::path& path, const auto& words) {
    std::ofstream file(path, std::ios::binary);
    for (const auto& word : words) file << word << '\n';
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

bool IsValidWord(std::string_view word, size_t maxLength = wordLength) {
    return word.size() >= wordLength && word.size() <= maxLength &&
           std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; });
}

/// Returns common words. `size` is a word list size of the SCOWL dictionary: 10 contains only the most common words, 95
/// nearly all.
Words CommonWords(const fs::path& scowl, std::initializer_list<std::string_view> spellings, int size,
                  size_t maxLength = wordLength) {
    Words words;
    for (const auto& file : fs::directory_iterator(scowl)) {
        const auto name = file.path().stem().string();
        if (std::ranges::find(spellings, name) == spellings.end()) continue;
        if (std::stoi(file.path().extension().string().substr(1)) > size) continue;
        for (const auto& line : ReadLines(file.path()))
            if (IsValidWord(line, maxLength)) words.insert(line);
    }
    return words;
}

struct BasicForms {
    Words allWords, wordsInUse; // all words of the dictionary, and those that are known to occur in texts
};

BasicForms ReadBasicForms(const fs::path& wordnet, size_t maxLength = wordLength) {
    BasicForms forms;
    for (const auto& line : ReadLines(wordnet / "index.sense")) { // format of each line: word%sense offset number uses
        const auto word = line.substr(0, line.find('%'));
        if (!IsValidWord(word, maxLength)) continue;
        forms.allWords.insert(word);
        if (!line.ends_with(" 0")) forms.wordsInUse.insert(word);
    }
    return forms;
}

/// Removes the struck words from the list of answers, and appends new words in random order.
std::vector<std::string> ExtendAnswers(std::vector<std::string> answers, Words proposed, const Words& struck) {
    std::erase_if(answers, [&](const auto& word) { return struck.contains(word); });
    for (const auto& word : answers) proposed.erase(word);
    std::vector<std::string> newAnswers;
    std::ranges::set_difference(proposed, struck, std::back_inserter(newAnswers));
    std::ranges::shuffle(newAnswers, std::mt19937(unsigned(answers.size()) + 1));
    std::ranges::move(newAnswers, std::back_inserter(answers));
    return answers;
}

/// Applies the manual corrections in `added.txt` and `refused.txt` to the words that players may enter.
void ApplyCorrections(const fs::path& folder, Words& words, size_t maxLength = wordLength) {
    for (const auto& word : ReadLinesIfExists(folder / "added.txt"))
        if (IsValidWord(word, maxLength)) words.insert(word);
    for (const auto& word : ReadLinesIfExists(folder / "refused.txt")) words.erase(word);
}

void ProposeAnswers(const fs::path& folder, const fs::path& scowl, const fs::path& wordnet) {
    const auto struckLines = ReadLinesIfExists(folder / "struck.txt");
    const Words struck(struckLines.begin(), struckLines.end());
    const auto forms = ReadBasicForms(wordnet);

    Words easy, hard;
    std::ranges::set_intersection(CommonWords(scowl, {"english-words", "american-words"}, 35), forms.wordsInUse,
                                  std::inserter(easy, easy.end()));
    std::ranges::set_intersection(CommonWords(scowl, {"english-words", "american-words"}, 50), forms.allWords,
                                  std::inserter(hard, hard.end()));
    // Words that are already in hard.txt stay there, since they may have been moved by hand.
    for (const auto& word : ReadLinesIfExists(folder / "hard.txt")) easy.erase(word);
    for (const auto& word : easy) hard.erase(word);

    auto accepted = CommonWords(scowl, {"english-words", "american-words", "british-words"}, 70);
    const auto writeAnswers = [&](const char* name, const Words& proposed) {
        const auto answers = ExtendAnswers(ReadLinesIfExists(folder / name), proposed, struck);
        accepted.insert(answers.begin(), answers.end());
        WriteLines(folder / name, answers);
        fmt::print("{}: {}\n", name, answers.size());
    };
    writeAnswers("easy.txt", easy);
    writeAnswers("hard.txt", hard);
    ApplyCorrections(folder, accepted);
    WriteLines(folder / "all_words.txt", accepted);
    fmt::print("all_words.txt: {}\n", accepted.size());
}

/// Returns a line with the shuffled letters of the long word, the word itself, and four shorter words that can be
/// spelled with these letters. Returns none if there are not enough shorter words.
std::optional<std::string> MakeLetterSet(const std::string& longWord, const Words& common, std::mt19937& random) {
    std::array<std::vector<std::string>, 2> shorterWords; // with five and with six letters
    for (const auto& word : common)
        if (word.size() < 7 && !longWord.contains(word) && client::CanBeSpelled(word, longWord))
            shorterWords[word.size() - wordLength].push_back(word);
    if (shorterWords[0].size() < 3 || shorterWords[1].empty()) return std::nullopt;
    for (auto& words : shorterWords) std::ranges::shuffle(words, random);
    std::string letters = longWord;
    do std::ranges::shuffle(letters, random);
    while (letters.substr(0, 3) == longWord.substr(0, 3));
    return fmt::format("{},{},{},{}", letters, longWord, shorterWords[1][0],
                       fmt::join(std::span(shorterWords[0]).first(3), ","));
}

/// Writes the dictionary of the letter challenge, and a letter set for each day of a year. Keeps the existing sets,
/// except those with a word that is listed in struck.txt.
void ProposeLetterSets(const fs::path& folder, const fs::path& scowl, const fs::path& wordnet) {
    const auto struckLines = ReadLinesIfExists(folder / "struck.txt");
    const Words struck(struckLines.begin(), struckLines.end());
    auto dictionary = CommonWords(scowl, {"english-words", "american-words", "british-words"}, 70, 7);
    const auto forms = ReadBasicForms(wordnet, 7);
    Words common;
    for (const auto& word : CommonWords(scowl, {"english-words", "american-words"}, 35, 7))
        if (forms.wordsInUse.contains(word) && !struck.contains(word)) common.insert(word);

    auto sets = ReadLinesIfExists(folder / "letter_sets.txt");
    Words usedWords;
    std::erase_if(sets, [&](const std::string& set) {
        bool isStruck = false;
        for (const auto part : std::views::split(set, ','))
            isStruck |= struck.contains(std::string(std::string_view(part.begin(), part.end())));
        if (!isStruck) usedWords.insert(set.substr(8, 7));
        return isStruck;
    });
    // Candidates for the words with seven letters, which may be slightly rarer than the shorter ones.
    std::vector<std::string> longWords;
    for (const auto& word : CommonWords(scowl, {"english-words", "american-words"}, 40, 7))
        if (word.size() == 7 && forms.wordsInUse.contains(word) && !struck.contains(word) && !usedWords.contains(word))
            longWords.push_back(word);
    std::mt19937 random(unsigned(sets.size()) + 1);
    std::ranges::shuffle(longWords, random);
    for (const auto& longWord : longWords) {
        if (sets.size() >= letterSetCount) break;
        if (auto set = MakeLetterSet(longWord, common, random)) sets.push_back(std::move(*set));
    }
    dictionary.insert(common.begin(), common.end());
    ApplyCorrections(folder, dictionary, 7);
    WriteLines(folder / "dictionary.txt", dictionary);
    WriteLines(folder / "letter_sets.txt", sets);
    fmt::print("dictionary.txt: {}\nletter_sets.txt: {}\n", dictionary.size(), sets.size());
}

void ProposeJumbleWeeks(const fs::path& folder, const fs::path& pictures) {
    auto weeks = ReadLines(folder / "jumble_weeks.txt");
    while (AddJumbleWords(weeks, pictures) > 0) {
    }
    WriteLines(folder / "jumble_weeks.txt", weeks);
    fmt::print("jumble_weeks.txt: {}, {} without words\n", weeks.size(),
               std::ranges::count_if(weeks, [](const auto& week) { return week.ends_with('|'); }));
}

} // namespace

int main(int count, char** arguments) try {
    if (count != 3 && count != 5) {
        fmt::print(stderr, "wordmaker WORDS PICTURES [SCOWL WORDNET]\n");
        return 2;
    }
    const fs::path folder = arguments[1], scowl = count == 5 ? arguments[3] : "/usr/share/dict/scowl",
                   wordnet = count == 5 ? arguments[4] : "/usr/share/wordnet";
    ProposeAnswers(folder, scowl, wordnet);
    ProposeLetterSets(folder, scowl, wordnet);
    ProposeJumbleWeeks(folder, arguments[2]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "wordmaker: {}\n", error.what());
    return 1;
}
