#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// The name of a player's flag. It holds the end time of the last journey match whose result was recorded; 0 after a
/// new match has begun.
constexpr auto settledJourneyMatchFlag = "duel_journey_settled";

/// Records the result of a duel journey match and grants its rewards, once. Only the first win on a level is rewarded.
/// Returns the result with the rewards that were granted.
platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
