#pragma once

#include "levels/CrosswordLevel.h"

namespace boardmaker {

/// The existing boards. A new board has to differ from them. Players get the boards of a file in order. So boards at
/// similar positions, even in different files, are played at about the same time.
class Collection {
public:
    void Add(const client::CrosswordLevel& board, int position);

    /// Returns how overused a word would be on a new board at this position. This is the number of existing boards with
    /// the word. Boards near the position count up to four times.
    double GetOveruse(const std::string& answer, int position) const;
    /// Returns a rating for a new board; higher is better. Good boards have rarely used and longer words, few plurals
    /// and past forms, and few words in common with any other board. Returns none if the board is too similar to
    /// another one.
    std::optional<double> Rate(const client::CrosswordLevel& board, int position) const;

private:
    std::vector<int> positions; // for each board: its position in its file
    /// The boards that contain a word, as indices into `positions`.
    std::map<std::string, std::vector<int>> boardsOf;
    int totalWords = 0; // number of words on all boards, counting repeated ones each time
};

/// Whether a word is a plural or past form, such as "cats" or "baked". Boards should have few of them.
bool IsInflected(std::string_view answer);

} // namespace boardmaker
