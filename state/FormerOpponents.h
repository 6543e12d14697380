#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class Player;
class VersusStats;

// Returns the statistics about an opponent whom the player has not met for a long time; none for other opponents. Only
// the values that screens show are kept.

std::optional<VersusStats> FindFormerOpponent(const Player& player, std::int64_t id);
/// Reduces the statistics of these opponents to the short form, which is kept for the latest 5000 opponents.
void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids);
/// Deletes everything that is stored about an opponent.
void DeleteOpponent(Player& player, std::int64_t id);

} // namespace game
