#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class Player;
class VersusStats;

// If a player has had many opponents, the statistics about those with the fewest matches are archived. The archive
// keeps only the values that screens show.

std::optional<VersusStats> FindArchivedOpponent(const Player& player, std::int64_t id);
/// Moves the statistics about these opponents to the archive, which keeps the latest 5000 opponents.
void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids);
/// Deletes everything that is stored about an opponent.
void DeleteOpponent(Player& player, std::int64_t id);

} // namespace game
