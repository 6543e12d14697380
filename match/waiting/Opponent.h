#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Plays the opponent's turns. TurnLoop uses the first part whose PlaysIn() returns true.
class Opponent : public BoardPart {
public:
    virtual bool PlaysIn(const Match& match) const = 0;
    /// Completes when the match contains the opponent's turn. TurnLoop then shows that turn.
    virtual platform::Task<void> TakeTurn() = 0;
};

} // namespace client
