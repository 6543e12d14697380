#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Returns the variant that an ended experiment has made permanent for players who installed the game afterwards.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
