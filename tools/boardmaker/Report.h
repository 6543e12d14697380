#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

using Boards = std::map<std::string, std::vector<client::CrosswordLevel>>; // by file

/// Lists what bores players: similar boards, words that repeat with the same few clues, clues that only reword another
/// one, and clues of the same pattern. Also lists long words in clues that need a mark for a line break, without which
/// the clue would be too small to read.
std::string Report(const std::vector<client::CluedWord>& words, const client::LongWords& longWords,
                   const Boards& boards);

} // namespace boardmaker
