#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// Saves the state of the current match: a practice match in the player's record, any other match on the service.
class MatchStore : public BoardPart {
public:
    /// Stores the state, and updates the match on the board. In a practice match, `advanceTurn` also increments the
    /// turn count.
    platform::DetachedTask<void> SaveGameState(game::QuibbletGameState state, bool advanceTurn);
    /// Ends a practice match: stores its final state, with a description of the result.
    platform::DetachedTask<void> Complete(game::QuibbletGameState state);

private:
    /// Sends the board to the service. Also keeps it in the local state of the turn, in case the service does not get
    /// it.
    void StoreOnlineMatch(game::QuibbletGameState state);
    /// Reloads the match from the player's record.
    void Reload(const std::string& id);
};

} // namespace client
