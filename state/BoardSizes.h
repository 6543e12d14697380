#pragma once

#include <array>

namespace game {

/// All board sizes that players can choose, from small to large.
constexpr std::array BoardSizes{"Easy", "Medium", "Hard"};

} // namespace game
