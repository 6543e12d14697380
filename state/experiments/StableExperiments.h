#pragma once

#include <optional>
#include <string_view>

namespace game {

/// The variant of an experiment that has become permanent for players who installed when it did, or later. For
/// everybody else, and for experiments that still run, there is none.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
