#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

using Boards = std::map<std::string, std::vector<client::CrosswordLevel>>; // key: name of the file

/// Lists what could bore players, such as similar boards and repeated clues.
std::string Report(const std::vector<client::CluedWord>& words, const client::LongWords& longWords,
                   const Boards& boards);

} // namespace boardmaker
