#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// The flag with the time at which the last settled match of the journey ended; 0 after a new match has begun.
constexpr auto settledJourneyMatch = "duel_journey_settled";

/// Settles a match of the duel journey, once. Only the first win on a level is rewarded.
platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
