#pragma once

#include "match/board/BoardPart.h"

namespace client {

/// The computer's turns in a match on the device.
class PracticeOpponent : public BoardPart {
public:
    /// Plays one, then begins the player's turn or ends the match.
    platform::Task<void> TakePracticeTurn();
};

} // namespace client
