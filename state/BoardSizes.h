#pragma once

#include <array>

namespace game {

/// All board sizes that players can choose, from small to large. Stored in the `difficulty` of a match. Matches of
/// other game modes and tutorials also use other values there.
constexpr std::array BoardSizes{"Easy", "Medium", "Hard"};

} // namespace game
