#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class Player;
class VersusStats;

// Who plays a lot meets thousands of people once or twice. What can be seen of these matches stays for good, in a
// tenth of the room that their statistics would take.

std::optional<VersusStats> FindFormerOpponent(const Player& player, std::int64_t id);
/// Takes these out of his statistics. Whoever is there again stays there; the earliest of thousands make room.
void PutOpponentsAside(Player& player, const std::vector<std::int64_t>& ids);
/// As if they had never met.
void ForgetOpponent(Player& player, std::int64_t id);

} // namespace game
