#pragma once

#include "analytics/Stats.h"
#include "services/social/matches/Match.h"

namespace client {

/// Returns the analytics properties of a match. TurnRecords adds the properties of the current turn.
StatsProps GetMatchProperties(const Match& match);
/// Adds both scores, the ratings as far as they are known, and the result if the match is over.
void AddScores(StatsProps& properties, const Match& match, int mine, int theirs);
/// Reports the player's first completed matches to analytics as milestones. Call this when a match ends with a turn of
/// the player or of a bot.
void LogMatchCompletion();

} // namespace client
