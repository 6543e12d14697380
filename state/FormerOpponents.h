#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class Player;
class VersusStats;

// Opponents whom the player has not met for a long time. The record keeps only those of their statistics that screens
// show, which takes a tenth of the space.

std::optional<VersusStats> FindFormerOpponent(const Player& player, std::int64_t id);
/// Reduces the full statistics of these opponents to the short form. The short form is kept for the latest 5000
/// opponents.
void ArchiveOpponents(Player& player, const std::vector<std::int64_t>& ids);
/// Deletes everything that is stored about an opponent.
void DeleteOpponent(Player& player, std::int64_t id);

} // namespace game
