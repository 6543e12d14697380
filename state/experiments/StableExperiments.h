#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Returns the final variant of an experiment that has become permanent, for players who installed the game since then.
/// Returns none for earlier players, and for experiments that are still running.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
