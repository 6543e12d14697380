#pragma once

#include "match/game_over/MatchResult.h"

namespace client {

/// The journey for which a match was played.
std::int64_t JourneyOf(const Match& match);

/// Tells the journey of duels how a match on it has ended, once. Only who beats a level for the first time is paid.
platform::Errand<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
