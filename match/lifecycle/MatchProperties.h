#pragma once

#include "analytics/Stats.h"
#include "services/social/matches/Match.h"

namespace client {

/// Returns a match's analytics properties. `TurnRecords` adds those that only the board knows.
StatsProps GetMatchProperties(const Match& match);
/// Adds both scores and ratings, and the result if the match is over.
void AddScores(StatsProps& properties, const Match& match, int mine, int theirs);
/// Call this when a match ends with a turn of the player or of a bot.
void LogMatchCompletion();

} // namespace client
