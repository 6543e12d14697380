#pragma once

#include "levels/CrosswordLevel.h"

namespace boardmaker {

/// The existing boards, from which a new board has to differ.
class Collection {
public:
    void Add(const client::CrosswordLevel& board, int position);

    /// Returns the number of boards with the word; boards near the position count up to four times.
    double GetWeightedUseCount(const std::string& answer, int position) const;
    /// Returns a rating, higher is better; none if the board is too similar to another one.
    std::optional<double> Rate(const client::CrosswordLevel& board, int position) const;

private:
    std::vector<int> positions; // for each board: its position in its file
    /// The boards that contain a word, as indices into `positions`.
    std::map<std::string, std::vector<int>> boardsOf;
    int totalWords = 0; // number of words on all boards, counting repeated ones each time
};

/// Whether a word ends like a plural or past form, such as "cats" or "baked". Boards should have few of them.
bool IsInflected(std::string_view answer);

} // namespace boardmaker
