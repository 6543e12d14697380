#pragma once

#include "platform/core/Task.h"
#include "services/social/matches/Match.h"
#include "state/Commands.h"

namespace client {

/// Records online matches that ended in the player's absence. Call when their results are shown.
platform::Errand<void> SettleMatches(std::vector<Match> matches);
/// Records these matches, and runs the commands `more` in the same save.
platform::Errand<void> SettleMatches(std::vector<Match> matches, std::vector<game::PlayerCommand> more);

/// Records matches that have been cancelled since the player began them. They do not count; the player's record only
/// drops its data on them.
platform::Errand<void> SettleCancelledMatches();

struct WinsOfTwo {
    int Mine = 0, Theirs = 0;
};
/// Counts the wins of both players, including matches whose result the player has not seen yet. The opponent's device
/// shows the same sum.
WinsOfTwo CountWins(std::int64_t opponentId);

} // namespace client
