#pragma once

#include "tools/boardmaker/Pattern.h"
#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

/// Fills a pattern with words, preferring low ranks. Returns nothing if it finds no solution.
std::optional<client::CrosswordLevel> FillPattern(const Pattern& pattern, const Vocabulary& vocabulary, Random& random);

} // namespace boardmaker
