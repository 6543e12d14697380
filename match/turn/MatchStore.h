#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Keeps the match that is played, also when the player leaves meanwhile. One on the device lies in the player's record
/// and is changed by commands.
class MatchStore : public BoardPart {
public:
    /// Stores the state and takes the match over as it was stored. `advanceTurn`: a round is over.
    platform::Errand<void> SaveGameState(game::QuibbletGameState state, bool advanceTurn);
    /// Stores the final state, with who has won and how it ended.
    platform::Errand<void> Complete(game::QuibbletGameState state);

private:
    /// Keeps the state here, and at the service as soon as it can be reached.
    void KeepOnline(game::QuibbletGameState state);
    /// The match as it lies in the player's record now.
    void Reload(const std::string& id);
};

} // namespace client
