#pragma once

#include <cstdint>

namespace game {

class MatchCompletionPerformance;
class QuibbletGamePlayer;
class QuibbletGameState;

/// Sums up a player's turns in a finished match. `winner` is 0 for a draw.
MatchCompletionPerformance GetPerformance(const QuibbletGamePlayer& player, const QuibbletGameState& state,
                                          std::int64_t winner);

} // namespace game
