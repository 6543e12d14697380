#pragma once

#include "match/rules/MatchNews.h"
#include "match/rules/TurnScoring.h"

namespace client {

class PlayedMatch;

/// Sums up a turn. Call before the turn is stored and a new one begins.
TurnNews DescribeTurn(const PlayedMatch& played, const game::ScoredTurn& scored, int letters);
/// Notifies features of a stored turn. Their errors do not affect the match.
void TellFeatures(const TurnNews& turn);

} // namespace client
