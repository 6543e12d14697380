#pragma once

#include "levels/CrosswordLevel.h"

namespace boardmaker {

/// The boards that there are, as far as a new one has to differ from them. Players meet them in the order in which they
/// stand in their file, and those in the same place of each file on the same day.
class Collection {
public:
    void Add(const client::CrosswordLevel& board, int place);

    /// How tired players would be of a word on the board at that place: it was on so many, and on some of them lately.
    double WearOf(const std::string& answer, int place) const;
    /// High for boards with fresh words and longer ones, few plurals and past forms, and little in common with any
    /// other. Nothing for one that is too much like another.
    std::optional<double> Rate(const client::CrosswordLevel& board, int place) const;

private:
    std::vector<int> places;                          // of all boards
    std::map<std::string, std::vector<int>> boardsOf; // by word: indices into these
    int uses = 0;                                     // of all words
};

/// "Cats" or "baked": a board with many such words reads like a list of endings.
bool IsInflected(std::string_view answer);

} // namespace boardmaker
