#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Returns the variant that an ended experiment has made permanent. Returns none if the experiment has not ended, or if
/// the player installed the game before the variant became permanent.
std::optional<int> StableVariant(const Player& player, std::string_view experimentName);

} // namespace game
