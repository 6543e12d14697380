#pragma once

#include "platform/core/Task.h"
#include "services/social/matches/Match.h"
#include "state/Commands.h"

namespace client {

/// Brings matches with others that ended without the player into his record, as he is told now how they ended.
platform::Errand<void> SettleMatches(std::vector<Match> matches);
/// The same in one save with what else follows from them.
platform::Errand<void> SettleMatches(std::vector<Match> matches, std::vector<game::PlayerCommand> more);

/// Those that he has begun and somebody has taken away since. They count for nothing, and his record keeps nothing more
/// for them.
platform::Errand<void> SettleMatchesTakenAway();

struct WinsOfTwo {
    int Mine = 0, Theirs = 0;
};
/// How often each of the two has won, also in matches whose end the player has not been told yet: the other one, who
/// sees the same sum, counts them already.
WinsOfTwo CountWins(std::int64_t opponentId);

} // namespace client
