#pragma once

#include "analytics/Stats.h"
#include "services/social/matches/Match.h"

namespace client {

/// What analytics know a match by, wherever it is listed. `TurnRecords` adds what the board knows.
StatsProps GetMatchProperties(const Match& match);
/// How it ended for one who has so many points, if it has.
void AddScores(StatsProps& properties, const Match& match, int mine, int theirs);
/// One has ended with a turn of the player or of a computer: a milestone, now and then.
void LogMatchCompletion();

} // namespace client
