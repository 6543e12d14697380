#pragma once

#include "state/Commands.h"

namespace client {
struct Match;
}

namespace game {

enum class MatchResult { Lost, Won, Draw };

/// Whoever gives up has lost; else the points decide. One that was called off counts as lost, and for nobody.
MatchResult GetMatchResult(const client::Match& match, const QuibbletGameState& state, std::int64_t player);
/// What the player's record learns of a finished match. None when he is not in it, or knows of it already.
std::optional<PlayerCommand> CreateLogMatchCompletedCommand(const LivePlayer& player, const client::Match& match,
                                                            const QuibbletGameState& state, int coinsAwarded);

} // namespace game
