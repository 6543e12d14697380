#pragma once

namespace client {

/// Collects words and their clues, and writes them as the game's clue database. Clues must not contain "[", "]" or a
/// line feed. Every word needs a text clue.
class HintDatabase {
public:
    /// Adds a word, unless the database already has it. Ignores case.
    void AddWord(std::string_view word);
    /// Adds a clue to a word. Does nothing if the word was never added.
    void AddClue(std::string_view word, std::string clue);
    void AddIconClue(std::string_view word, std::string icon);

    bool IsKnownWord(std::string_view word) const;
    // The functions from here to IconCount() throw std::out_of_range for a word that was never added.
    int GetWordID(std::string_view word) const;
    const std::vector<std::string>& GetClues(std::string_view word) const;
    /// Returns the first of the shortest clues; null if there are none.
    const std::string* GetShortestClue(std::string_view word) const;
    int GetClueCount(std::string_view word) const { return int(GetClues(word).size()); }
    int IconCount(std::string_view word) const;
    /// Returns the number of text and picture clues.
    int TotalClues() const { return totalClues; }

    /// Returns a line per word: `apple[a fruit[red or green]icon_apple]`
    std::string GenerateDatabase() const;
    /// Returns the offset in bytes of each word's line in the text that GenerateDatabase returns.
    std::vector<int> GenerateOffsetIndex() const;
    std::string GenerateJSONDatabase() const;
    /// Writes a word list for other tools. Every word gets the frequency `fauxFreq`. Returns the error, if any.
    std::expected<void, std::string> WriteHaveReport(const std::filesystem::path& haveFile, std::string_view delim,
                                                     std::string_view fauxFreq) const;
    void LogContents() const;

private:
    struct Entry {
        std::string word;
        std::vector<std::string> clues;
        std::vector<std::string> icons;

        std::string Record() const;
    };
    Entry* Find(std::string_view word);
    const Entry& Get(std::string_view word) const { return words[GetWordID(word)]; }

    std::vector<Entry> words;
    std::map<std::string, int, std::less<>> wordIds;
    int totalClues = 0;
};

/// Returns the first of the shortest clues; null if there are none.
const std::string* ShortestClue(const std::vector<std::string>& clues);

} // namespace client
