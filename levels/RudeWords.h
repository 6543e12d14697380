#pragma once

#include <string_view>

namespace game {

/// Whether a row of random letters contains a rude word. A space stands for an empty slot.
bool ContainsRudeWord(std::string_view row);

} // namespace game
