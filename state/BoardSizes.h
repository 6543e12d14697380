#pragma once

#include <array>

namespace game {

/// All board sizes that players can choose, from small to large, as stored in the `difficulty` of a match. Boards of
/// modes and lessons have other difficulties as well.
constexpr std::array BoardSizes{"Easy", "Medium", "Hard"};

} // namespace game
