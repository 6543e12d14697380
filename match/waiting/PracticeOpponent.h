#pragma once

#include "levels/BoardGrid.h"
#include "match/turn/BoardPart.h"

namespace client {

/// The computer's turns in a match on the device.
class PracticeOpponent : public BoardPart {
public:
    /// Plays one, then begins the player's turn or ends the match. A lesson may say on which cells letters appear.
    platform::Task<void> TakePracticeTurn(std::vector<game::Cell> scripted = {});

private:
    platform::Errand<void> Store(game::QuibbletGameState state, bool isOver);
};

} // namespace client
