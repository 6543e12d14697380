#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Plays the opponent's turns. The board has several such parts; the loop takes the first that `PlaysIn` the match.
class Opponent : public BoardPart {
public:
    virtual bool PlaysIn(const Match& match) const = 0;
    /// Completes when the match contains the turn. The loop then shows it.
    virtual platform::Task<void> TakeTurn() = 0;
};

} // namespace client
