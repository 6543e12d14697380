#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Plays the opponent's turns. Each kind of opponent is a part of the board. TurnLoop uses the first one whose
/// PlaysIn() returns true for the match.
class Opponent : public BoardPart {
public:
    virtual bool PlaysIn(const Match& match) const = 0;
    /// Plays the opponent's turn, or waits until an online opponent has played it. Completes when the match contains
    /// the turn.
    virtual platform::Task<void> TakeTurn() = 0;
};

} // namespace client
