#pragma once

#include "state/Commands.h"

namespace game {

// The results of finished matches: coins, crowns, statistics and streaks.

/// Records a finished match, and grants its coins. Only the first command for each match counts.
PlayerCommand CreateLogMatchCompletedCommand(LogMatchCompletedCommand match);

/// Records that the player has seen the results of these matches in the summary. `newStreaks` holds the player's win
/// streaks after the matches, by difficulty. `keepStreakCost` is the number of coins that the player pays to keep
/// streaks in spite of lost matches.
PlayerCommand CreateLogMatchEndSummaryCommand(const std::vector<std::string>& matchIds,
                                              const std::map<std::string, int>& newStreaks, int keepStreakCost);
/// Stores the matchmaking rating that the service reports.
PlayerCommand CreateSyncELOCommand(std::int64_t elo);

/// Totals over finished matches, to compute averages. PlayerStatistics is unsuitable: it already includes the turns of
/// running matches, but not their points.
struct FinishedMatchTotals {
    int turns = 0, words = 0, bonusSquares = 0;
};
FinishedMatchTotals GetFinishedMatchTotals(const Player& player, const std::string& difficulty);

void AddCompletedMatchCommands(CommandTable& commands);

} // namespace game
