#pragma once

#include "match/rules/MatchHooks.h"

namespace client {

/// An online turn that was submitted, but not confirmed by the service yet.
struct UnconfirmedTurn {
    TurnSummary Summary;
    game::PlayerCommand RecordCommand; // adds the turn to the player's statistics

    void SaveNote() const;
    /// Counts the turn in the player's record and in all features, unless it is already counted. Once the record is
    /// saved, deletes the note that SaveNote has stored.
    void Count() const;
    /// Counts the turn later, if it reaches the service after the player gave up sending it.
    void CountIfItArrives() const;
    /// Adds the unconfirmed turns of the previous session to the player's record, if the service has received them.
    static platform::DetachedTask<void> CountArrivedTurns();
};

} // namespace client
