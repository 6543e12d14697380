#pragma once

namespace client {

/// A word of the clue database with everything that may stand in its clue cell.
struct QuibbletParsedClueset {
    std::string Word; // in lower case
    std::vector<std::string> WordClues;
    std::vector<std::string> IconClues; // names of pictures

    /// The first of the shortest ones, or null.
    const std::string* ShortestWordClue() const;
};

/// Reads a line that HintDatabase has written; the error says what is wrong with it.
std::expected<QuibbletParsedClueset, std::string> ParseClueSet(std::string_view record);

/// Of the clues at these places those that the board may show next: one with a gap is enough for it, where the word has
/// another.
std::vector<int> WithOneGap(const std::vector<std::string>& clues, std::vector<int> places, bool hasGap);

/// A clue that leaves out a part of itself: "___ and chips".
bool IsMissingPieceHint(std::string_view hintText);
/// Pictures that no player could guess, or should see.
bool IsBlacklistedIcon(std::string_view iconName);

/// The file of all words and clues. It is large: each record is read when it is first asked for, and kept.
class ClueDatabase {
public:
    ClueDatabase() = default;
    ClueDatabase(std::filesystem::path file, std::vector<int> offsets)
        : file(std::move(file)), offsets(std::move(offsets)) {}

    /// Null, and logged, for an unknown word or a damaged record.
    const QuibbletParsedClueset* Fetch(int wordId);

private:
    std::expected<std::string, std::string> ReadRecord(int wordId) const;

    std::filesystem::path file;
    std::vector<int> offsets; // where each word's record begins
    std::unordered_map<int, QuibbletParsedClueset> parsed;
};

} // namespace client
