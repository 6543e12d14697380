#pragma once

#include <string_view>

namespace game {

/// Whether somebody would read a rude word in letters that chance has laid side by side. A space stands for a gap.
bool ReadsAsRude(std::string_view row);

} // namespace game
