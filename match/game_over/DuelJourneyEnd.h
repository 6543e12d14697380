#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// The name of a player's flag. It holds the end time of the last journey match whose result was settled; 0 after a new
/// match has begun.
constexpr auto settledJourneyMatchFlag = "duel_journey_settled";

/// Settles the result of a match of the duel journey, once. Only the first win on a level is rewarded.
platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
