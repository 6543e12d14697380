#pragma once

namespace client {

/// The word lists of one language, as packed by the build. Reads a file only when its words are needed.
class WordLists {
public:
    /// Returns the locale whose word lists to use: `preferred` if it has any, else English.
    static std::string PlayableLocale(const std::string& preferred);

    explicit WordLists(std::string locale) : locale(std::move(locale)) {}
    const std::string& Locale() const { return locale; }

    /// Reads the words that players have to guess. Daily boards use them in this order. Returns an empty list if the
    /// file cannot be read.
    std::vector<std::string> Answers(const std::string& file) const;
    bool HasFile(const std::string& file) const;
    /// Whether a guess is in the dictionary. If the dictionary is missing, accepts every guess, so that the game
    /// remains playable.
    bool IsValid(std::string_view word);

private:
    std::string locale;
    std::optional<std::vector<std::string>> dictionary; // sorted; loaded on first use
};

/// Validates the word lists of a language, and writes them into the folder `targetFolder`. Returns all errors. If a
/// list contains errors, writes nothing.
std::vector<std::string> PackWords(const std::filesystem::path& sourceFolder,
                                   const std::filesystem::path& targetFolder);

} // namespace client
