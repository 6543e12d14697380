#pragma once

namespace client {

/// A word of the clue database, with its text clues and picture clues.
struct QuibbletParsedClueset {
    std::string Word; // in lower case
    std::vector<std::string> WordClues;
    std::vector<std::string> IconClues; // names of pictures

    /// Returns the first of the shortest text clues; null if there are none.
    const std::string* ShortestWordClue() const;
};

/// Parses a line of the clue database, as written by HintDatabase. The error says what is wrong with the line.
std::expected<QuibbletParsedClueset, std::string> ParseClueSet(std::string_view record);

/// Filters the clues for a word, so that a board gets at most one clue with a gap, such as "___ and chips". If the
/// board already has one (`hasGap`), removes the clues with a gap, unless all of them have one. `clueIndices` are
/// indices into `clues`.
std::vector<int> WithoutSecondGap(const std::vector<std::string>& clues, std::vector<int> clueIndices, bool hasGap);

/// Whether the clue has a gap to fill in: "___ and chips".
bool IsMissingPieceHint(std::string_view hintText);
/// Whether a picture is unsuitable as a clue.
bool IsBlacklistedIcon(std::string_view iconName);

/// The file with all words and clues. It is large, so a word's record is read on first use and then cached.
class ClueDatabase {
public:
    ClueDatabase() = default;
    ClueDatabase(std::filesystem::path file, std::vector<int> offsets)
        : file(std::move(file)), offsets(std::move(offsets)) {}

    /// Returns a word with its clues. For an unknown word or a damaged record, logs an error and returns null.
    const QuibbletParsedClueset* Fetch(int wordId);

private:
    std::expected<std::string, std::string> ReadRecord(int wordId) const;

    std::filesystem::path file;
    std::vector<int> offsets; // offset of each word's record in the file
    std::unordered_map<int, QuibbletParsedClueset> parsed;
};

} // namespace client
