#pragma once

#include "platform/core/Task.h"
#include "services/social/matches/Match.h"
#include "state/Commands.h"

namespace client {

/// Records the results of online matches that ended while the player was away. Call when the player sees these results.
platform::DetachedTask<void> RecordMissedResults(std::vector<Match> matches);
/// Records the results of these matches, and runs `extraCommands`. Saves everything together.
platform::DetachedTask<void> RecordMissedResults(std::vector<Match> matches,
                                                 std::vector<game::PlayerCommand> extraCommands);

/// Removes the data of cancelled matches from the player's record. Such matches do not count.
platform::DetachedTask<void> DiscardCancelledMatches();

struct HeadToHeadWins {
    int Mine = 0, Theirs = 0;
};
/// Counts how many matches the player and the opponent have won against each other. Includes results that the player
/// has not seen yet, so that both players see the same numbers.
HeadToHeadWins CountWins(std::int64_t opponentId);

} // namespace client
