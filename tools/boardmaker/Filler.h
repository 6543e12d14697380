#pragma once

#include "tools/boardmaker/Pattern.h"
#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

/// Fills a pattern with words. Prefers words with a low rank. Returns none if the search finds no solution.
std::optional<client::CrosswordLevel> FillPattern(const Pattern& pattern, const Vocabulary& vocabulary, Random& random);

} // namespace boardmaker
