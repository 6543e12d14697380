#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

using Boards = std::map<std::string, std::vector<client::CrosswordLevel>>; // by file

/// Says what tires players: boards that are alike, words that return with the same few clues, second clues that only
/// reword the first, and clues poured into one mould. And which words of clues would be tiny, as they cannot be parted.
std::string Report(const std::vector<client::CluedWord>& words, const client::LongWords& longWords,
                   const Boards& boards);

} // namespace boardmaker
