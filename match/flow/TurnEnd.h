#pragma once

#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"

namespace client {

/// The player is done: his letters are judged, the match is stored, and the turn is shown.
class TurnEnd : public BoardPart {
public:
    platform::Task<void> SubmitTurn();

private:
    platform::Task<void> BeginScoringSequence();
    /// The match, and what the player's record hears of the turn.
    platform::Errand<void> Store(game::QuibbletGameState state, game::ScoredTurn scored, int trashedLetters,
                                 bool isOver);
};

} // namespace client
