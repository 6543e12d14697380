#pragma once

#include <optional>
#include <string_view>

namespace game {

/// When an experiment ends, one of its variants becomes permanent. Returns that variant for players who installed the
/// game afterwards. Returns none for players who installed it earlier, and for experiments that are still running.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
