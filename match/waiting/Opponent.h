#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Whoever has the other turns of a match. Several sit on the board; the match chooses.
class Opponent : public BoardPart {
public:
    virtual bool PlaysIn(const Match& match) const = 0;
    /// Ends when the match holds the turn. The loop shows it then.
    virtual platform::Task<void> TakeTurn() = 0;
};

} // namespace client
