#pragma once

#include "match/rules/MatchNews.h"
#include "match/rules/TurnScoring.h"

namespace client {

class PlayedMatch;

/// Before the turn is stored and a new one begins.
TurnNews DescribeTurn(const PlayedMatch& played, const game::ScoredTurn& scored, int letters);
/// After it was stored. Whatever features do then, the turn goes on.
void TellFeatures(const TurnNews& turn);

} // namespace client
