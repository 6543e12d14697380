#include "modes/wordly/WordLists.h"

#include "platform/core/Files.h"

namespace client {

namespace {

constexpr size_t wordLength = 5;
constexpr size_t minAnswers = 365; // enough that no answer repeats within a year

using Words = std::vector<std::string>;
using WordSet = std::set<std::string, std::less<>>;

class WordListChecker {
public:
    explicit WordListChecker(const std::filesystem::path& folder) : folder(folder) {}

    Words Read(const std::string& name) {
        const auto text = platform::ReadFile(folder / name);
        if (!text) {
            errors.push_back(fmt::format("{}: {}", name, text.error()));
            return {};
        }
        Words words;
        WordSet seen;
        std::istringstream lines(*text);
        for (std::string word; std::getline(lines, word); words.push_back(word)) {
            const bool hasRightForm =
                word.size() == wordLength && std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; });
            if (!hasRightForm) AddError(name, word, "is not a word of five lowercase letters");
            if (!seen.insert(word).second) AddError(name, word, "is listed twice");
        }
        return words;
    }
    void CheckAnswers(const std::string& name, const Words& answers, const WordSet& accepted, const WordSet& excluded) {
        for (const auto& word : answers) {
            if (!accepted.contains(word)) AddError(name, word, "would not be accepted as a guess");
            if (excluded.contains(word)) AddError(name, word, "is excluded");
        }
        if (answers.size() < minAnswers) errors.push_back(name + ": fewer words than a year has days");
    }

    Words errors;

private:
    void AddError(const std::string& name, std::string_view word, std::string_view why) {
        errors.push_back(fmt::format("{}: \"{}\" {}", name, word, why));
    }
    std::filesystem::path folder;
};

std::string JoinLines(const Words& words) { return fmt::format("{}\n", fmt::join(words, "\n")); }

} // namespace

std::vector<std::string> PackWords(const std::filesystem::path& sourceFolder,
                                   const std::filesystem::path& targetFolder) {
    WordListChecker checker(sourceFolder);
    Words allWords = checker.Read("all_words.txt");
    std::ranges::sort(allWords);
    const Words excludedWords = checker.Read("struck.txt");
    const WordSet accepted(allWords.begin(), allWords.end()), excluded(excludedWords.begin(), excludedWords.end());

    std::map<std::string, Words> files;
    for (const char* name : {"easy", "hard"}) {
        files[name] = checker.Read(std::string(name) + ".txt");
        checker.CheckAnswers(std::string(name) + ".txt", files[name], accepted, excluded);
    }
    files["all_words"] = std::move(allWords);
    if (!checker.errors.empty()) return checker.errors;

    std::filesystem::create_directories(targetFolder);
    for (const auto& [name, words] : files)
        if (const int error = platform::ReplaceFile(targetFolder / name, JoinLines(words)))
            return {fmt::format("{}: cannot be written: {}", name, std::strerror(error))};
    return {};
}

} // namespace client
