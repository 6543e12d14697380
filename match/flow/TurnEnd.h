#pragma once

#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"

namespace client {

struct TurnUnderWay;

/// The player is done: his letters are judged, the match is stored, and the turn is shown.
class TurnEnd : public BoardPart {
public:
    /// False when the match did not take it: then he plays on with his letters as they were.
    platform::Task<bool> SubmitTurn();

private:
    platform::Task<bool> BeginScoringSequence();
    /// To the service. Whether it counts: the match on the board is then the one that the service has.
    platform::Errand<bool> Deliver(game::QuibbletGameState state, bool endsMatch, TurnUnderWay turn);
    /// The match, and what the player's record hears of the turn.
    platform::Errand<bool> Store(game::QuibbletGameState state, game::ScoredTurn scored, int trashedLetters,
                                 int letters, bool isOver);
};

} // namespace client
