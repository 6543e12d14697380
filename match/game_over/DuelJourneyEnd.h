#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// The flag that says when the last match ended that the journey knows of; with a new match it is 0.
constexpr auto settledJourneyMatch = "duel_journey_settled";

/// Tells the journey of duels how a match on it has ended, once. Only who beats a level for the first time is paid.
platform::Errand<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
