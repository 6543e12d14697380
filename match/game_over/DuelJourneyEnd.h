#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// The name of a flag in the player's record, which keeps the result of a journey match from being recorded twice. The
/// flag holds the end time of the match whose result was recorded last. It is reset to 0 when a new match begins.
constexpr auto settledJourneyMatchFlag = "duel_journey_settled";

/// Records the result of a duel journey match and grants its rewards, once. Only the first win on a level is rewarded.
/// Returns the result with the rewards that were granted.
platform::DetachedTask<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
