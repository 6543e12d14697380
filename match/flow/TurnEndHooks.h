#pragma once

#include "match/rules/MatchHooks.h"
#include "match/rules/TurnScoring.h"

namespace client {

class MatchModel;

/// Returns a summary of the turn for other features. Call this before the turn is stored, since storing it begins a new
/// turn.
TurnSummary SummarizeTurn(const MatchModel& model, const game::ScoredTurn& scored, int heldLetters);
/// Notifies features of a stored turn. Their errors do not affect the match.
void NotifyFeatures(const TurnSummary& turn);

} // namespace client
