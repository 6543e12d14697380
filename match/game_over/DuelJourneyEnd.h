#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// Name of the flag that keeps the result of a journey match from being recorded twice.
constexpr auto settledJourneyMatchFlag = "duel_journey_settled";

/// Records the result of a duel journey match, and returns it with the rewards that were granted.
platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
