#pragma once

#include "match/records/MatchResult.h"

namespace client {

/// Tells the journey of duels how a match on it has ended, once. Only who beats a level for the first time is paid.
platform::Errand<MatchResult> SettleDuelJourney(MatchResult result);

} // namespace client
