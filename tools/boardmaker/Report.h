#pragma once

#include "levels/ClueList.h"

namespace boardmaker {

/// Says what tires players of a collection of boards: words that return with the same few clues, second clues that only
/// reword the first, and clues poured into one mould. `uses`: on how many boards a word is.
std::string Report(const std::vector<client::CluedWord>& words, const std::map<std::string, int>& uses);

} // namespace boardmaker
