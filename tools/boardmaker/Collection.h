#pragma once

#include "levels/CrosswordLevel.h"

namespace boardmaker {

/// The existing boards, from which a new one has to differ. Players get the boards of a file in order, and those at the
/// same position of each file on the same day.
class Collection {
public:
    void Add(const client::CrosswordLevel& board, int position);

    /// Returns how overused a word is for a board at that position: the number of boards with it, of which near ones
    /// count up to four times.
    double GetOveruse(const std::string& answer, int position) const;
    /// Rates a board high for rarely used and longer words, few plurals and past forms, and few words in common with
    /// any other board. Returns nothing if it is too similar to another board.
    std::optional<double> Rate(const client::CrosswordLevel& board, int position) const;

private:
    std::vector<int> positions;                       // position of each board in its file
    std::map<std::string, std::vector<int>> boardsOf; // by word: indices into `positions`
    int totalWords = 0;                               // number of words on all boards
};

/// Whether a word is a plural or past form, such as "cats" or "baked". Boards should have few of them.
bool IsInflected(std::string_view answer);

} // namespace boardmaker
