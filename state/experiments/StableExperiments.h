#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Returns the final variant of an experiment that has become permanent. It applies only to players who installed the
/// game after that. Returns none for all other players, and for experiments that are still running.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
