#pragma once

#include "tools/boardmaker/Pattern.h"
#include "tools/boardmaker/Vocabulary.h"

namespace boardmaker {

/// Puts words into a pattern, those of the lowest ranks first. Gives nothing when it found no way.
std::optional<client::CrosswordLevel> FillPattern(const Pattern& pattern, const Vocabulary& vocabulary, Random& random);

} // namespace boardmaker
