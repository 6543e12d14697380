#pragma once

namespace client {

/// The words of one language, as the build has packed them. Each file is read when it is first needed.
class WordLists {
public:
    /// Where there are words. Others play in English.
    static std::string PlayableLocale(const std::string& preferred);

    explicit WordLists(std::string locale) : locale(std::move(locale)) {}
    const std::string& Locale() const { return locale; }

    /// The answers of a board, in the order in which days walk through them; none when they are missing or damaged.
    std::vector<std::string> Answers(const std::string& file) const;
    bool Has(const std::string& file) const;
    /// Whether a guess is a word. Without the list every guess will do: better an odd word than none at all.
    bool IsValid(std::string_view word);

private:
    std::string locale;
    std::optional<std::vector<std::string>> valid; // sorted
};

/// Checks the lists of a language and writes what the game reads into its folder of the content. Gives all that is
/// wrong; then nothing was written.
std::vector<std::string> PackWords(const std::filesystem::path& words, const std::filesystem::path& target);

} // namespace client
