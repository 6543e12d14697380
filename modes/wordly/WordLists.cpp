#include "modes/wordly/WordLists.h"

#include "content/PackedContent.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log wordsLog("client.WordLists");
constexpr const char* fallbackLocale = "en-US";

std::vector<std::string> ParseWords(std::string_view text) {
    std::vector<std::string> words;
    for (const auto line : std::views::split(text, '\n')) {
        std::string word(std::string_view(line.begin(), line.end()));
        if (word.ends_with('\r')) word.pop_back();
        if (!word.empty()) words.push_back(std::move(word));
    }
    return words;
}

std::optional<std::filesystem::path> FilePath(const std::string& locale, const std::string& file) {
    return platform::PathInside(PackedContentFolder() / "WordlyFiles", locale + "/" + file);
}

std::vector<std::string> ReadWords(const std::string& locale, const std::string& file) {
    const auto path = FilePath(locale, file);
    const auto text = path ? platform::ReadFile(*path) : std::unexpected("not a path");
    if (text) return ParseWords(*text);
    wordsLog.Error("Failed to load the words {} of {}: {}", file, locale, text.error());
    return {};
}

} // namespace

std::string WordLists::PlayableLocale(const std::string& preferred) {
    return !preferred.empty() && WordLists(preferred).HasFile("easy") ? preferred : fallbackLocale;
}

bool WordLists::HasFile(const std::string& file) const {
    const auto path = FilePath(locale, file);
    std::error_code error;
    return path && std::filesystem::is_regular_file(*path, error);
}

std::vector<std::string> WordLists::Answers(const std::string& file) const { return ReadWords(locale, file); }

bool WordLists::IsValid(std::string_view word) {
    if (!dictionary) {
        dictionary = ReadWords(locale, "all_words");
        // The binary search below depends on the order.
        std::ranges::sort(*dictionary);
    }
    return dictionary->empty() || std::ranges::binary_search(*dictionary, word);
}

} // namespace client
