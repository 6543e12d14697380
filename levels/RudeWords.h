#pragma once

#include <string_view>

namespace game {

/// Whether a row of random letters contains a rude word. A space in the row stands for a missing letter.
bool ContainsRudeWord(std::string_view row);

} // namespace game
