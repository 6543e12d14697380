#pragma once

#include "state/Commands.h"

namespace game {

// What a match leaves behind when it is over: coins, crowns, statistics and streaks.

/// Whoever learns first that a match is over says so; what others say of it later counts no more. The sender fills in
/// everything.
PlayerCommand CreateLogMatchCompletedCommand(LogMatchCompletedCommand match);

/// The player has seen how matches ended without him, and may have paid to keep his streaks: by difficulty, the streaks
/// that he now has.
PlayerCommand CreateLogMatchEndSummaryCommand(const std::vector<std::string>& matchIds,
                                              const std::map<std::string, int>& newStreaks, int keepStreakCost);
/// The rating by which the player is matched, as the service knows it.
PlayerCommand CreateSyncELOCommand(std::int64_t elo);

/// What he has done in matches that are over. His statistics count each turn at once, and its points only with the
/// result: averages need what belongs together.
struct FinishedPlay {
    int turns = 0, words = 0, bonusSquares = 0;
};
FinishedPlay GetFinishedPlay(const Player& player, const std::string& difficulty);

void AddCompletedMatchCommands(CommandTable& commands);

} // namespace game
