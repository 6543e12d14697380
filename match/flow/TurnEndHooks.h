#pragma once

#include "match/rules/MatchNews.h"
#include "match/rules/TurnScoring.h"

namespace client {

class PlayedMatch;

/// What a turn brought: asked before it is stored and a new one begins.
TurnNews DescribeTurn(const PlayedMatch& played, const game::ScoredTurn& scored, int letters);
/// Tells features of a turn that was stored. Whatever they do then, the match goes on.
void TellFeatures(const TurnNews& turn);

} // namespace client
