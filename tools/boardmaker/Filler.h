#pragma once

#include "tools/boardmaker/Pattern.h"
#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

/// Puts words and clues into a pattern, the less used ones first. Gives nothing when it found no way.
std::optional<client::CrosswordLevel> FillPattern(const Pattern& pattern, const Vocabulary& vocabulary, Random& random);

} // namespace boardmaker
