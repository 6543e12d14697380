#pragma once

namespace client {

/// A word that boards are made of, with its clues, the best one first.
struct CluedWord {
    std::string answer;
    std::vector<std::string> clues;
};

/// Reads `data/levels/clues.tsv`: a line per word, the answer and its clues separated by tabs, sorted by answer.
/// The error names the line and the word.
std::expected<std::vector<CluedWord>, std::string> ReadClueList(std::string_view text);

/// Why two words cannot share a board, where any of their clues may be shown: both have the same one, or one names the
/// other answer. Nothing when they can.
std::string FindClash(const CluedWord& one, const CluedWord& other);

} // namespace client
