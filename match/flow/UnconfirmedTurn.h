#pragma once

#include "match/rules/MatchHooks.h"

namespace client {

/// An online turn that was submitted, but not confirmed by the service yet.
struct UnconfirmedTurn {
    TurnSummary Summary;
    game::PlayerCommand RecordCommand; // adds the turn to the player's statistics

    void SaveNote() const;
    /// Counts the turn in the player's record, only once, and deletes its note when the record is saved.
    void Count() const;
    /// Counts the turn later, if it reaches the service after the player gave up sending it.
    void CountIfItArrives() const;
    /// Counts the turns of the previous session that the service has received.
    static platform::DetachedTask<void> CountArrivedTurns();
};

} // namespace client
