#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Returns the variant of an experiment that has become permanent, for players who installed the game since then. None
/// for all others, and for experiments that still run.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
