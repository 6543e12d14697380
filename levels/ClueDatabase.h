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

/// Reads a line that HintDatabase has written; the error says what is wrong with it.
std::expected<QuibbletParsedClueset, std::string> ParseClueSet(std::string_view record);

/// Returns `clueIndices`, which are indices into `clues`. If the board already has a clue with a gap, leaves out others
/// with a gap, unless the word has no clue without one.
std::vector<int> WithoutSecondGap(const std::vector<std::string>& clues, std::vector<int> clueIndices, bool hasGap);

/// Whether the clue has a gap to fill in: "___ and chips".
bool IsMissingPieceHint(std::string_view hintText);
/// Whether a picture is unsuitable as a clue.
bool IsBlacklistedIcon(std::string_view iconName);

/// The file of all words and clues. Since it is large, each record is read on first use, and then cached.
class ClueDatabase {
public:
    ClueDatabase() = default;
    ClueDatabase(std::filesystem::path file, std::vector<int> offsets)
        : file(std::move(file)), offsets(std::move(offsets)) {}

    /// Returns null and logs an error for an unknown word or a damaged record.
    const QuibbletParsedClueset* Fetch(int wordId);

private:
    std::expected<std::string, std::string> ReadRecord(int wordId) const;

    std::filesystem::path file;
    std::vector<int> offsets; // where each word's record begins
    std::unordered_map<int, QuibbletParsedClueset> parsed;
};

} // namespace client
