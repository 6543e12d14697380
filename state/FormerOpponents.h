#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class Player;
class VersusStats;

// Opponents whom the player rarely meets. Their statistics are reduced to what the screens show: a tenth of the size.

std::optional<VersusStats> FindFormerOpponent(const Player& player, std::int64_t id);
/// Moves these opponents from the full statistics to the reduced ones, which keep the latest 5000.
void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids);
/// Deletes all that is stored about an opponent.
void ForgetOpponent(Player& player, std::int64_t id);

} // namespace game
