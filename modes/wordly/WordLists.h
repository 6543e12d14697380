#pragma once

namespace client {

/// The words of one language, as packed by the build. Files are read on demand.
class WordLists {
public:
    /// Returns the preferred locale if there are words for it, else English.
    static std::string PlayableLocale(const std::string& preferred);

    explicit WordLists(std::string locale) : locale(std::move(locale)) {}
    const std::string& Locale() const { return locale; }

    /// Returns a board's answers in the order of the days; empty if the file cannot be read.
    std::vector<std::string> Answers(const std::string& file) const;
    bool Has(const std::string& file) const;
    /// Whether a guess is a word. Accepts every guess if the list is missing, so that the game stays playable.
    bool IsValid(std::string_view word);

private:
    std::string locale;
    std::optional<std::vector<std::string>> valid; // sorted
};

/// Validates a language's lists, and writes them into the folder `target` of the content. Returns all errors; if there
/// are any, writes nothing.
std::vector<std::string> PackWords(const std::filesystem::path& words, const std::filesystem::path& target);

} // namespace client
