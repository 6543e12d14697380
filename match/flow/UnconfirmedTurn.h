#pragma once

#include "match/rules/MatchHooks.h"

namespace client {

/// An online turn between "Done" and the service's response. If the game closes before the response, the turn may still
/// have arrived. So its results are noted on the device, and counted at the next start.
struct UnconfirmedTurn {
    TurnSummary Summary;
    game::PlayerCommand RecordCommand; // counts the turn in the player's record

    void SaveNote() const;
    /// Counts the turn, once, and deletes its note as soon as that is saved.
    void Count() const;
    /// Counts the turn if it arrives after the player gave up sending it.
    void CountIfItArrives() const;
    /// Counts the turns of the previous session that have arrived.
    static platform::DetachedTask<void> CountArrivedTurns();
};

} // namespace client
