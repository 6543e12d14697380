#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

using Boards = std::map<std::string, std::vector<client::CrosswordLevel>>; // key: name of the file

/// Lists what could bore players: similar boards, words that repeat with the same few clues, clues that only reword
/// another clue, and clues with the same pattern. Also lists clues with long words that need a mark for a line break.
/// Without the mark, the clue's font would be too small to read.
std::string Report(const std::vector<client::CluedWord>& words, const client::LongWords& longWords,
                   const Boards& boards);

} // namespace boardmaker
