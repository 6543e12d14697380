#pragma once

#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"

namespace client {

struct UnconfirmedTurn;

/// Ends the player's turn: scores the letters, stores the match and shows the turn.
class TurnEnd : public BoardPart {
public:
    /// Scores and stores the player's turn. Returns false if the turn was not stored, for example because the service
    /// has rejected it.
    platform::Task<bool> SubmitTurn();

private:
    platform::Task<bool> BeginScoringSequence();
    /// Sends the turn to the service, and updates the board with the match from the response. Returns whether the
    /// service has accepted the turn.
    platform::DetachedTask<bool> SubmitToService(game::QuibbletGameState state, bool endsMatch, UnconfirmedTurn turn);
    /// Stores the turn in the match and in the player's record. Returns false if the service has not accepted the turn.
    platform::DetachedTask<bool> StoreTurn(game::QuibbletGameState state, game::ScoredTurn scored, int trashedLetters,
                                           int letterCount, bool isOver);
};

} // namespace client
