#pragma once

#include "match/rules/MatchNews.h"

namespace client {

/// A turn of a match with somebody else, from "Done" to the service's answer. Should the program end before that, the
/// turn may have arrived all the same: what it brings is noted on the device, and counted when the game starts again.
struct TurnUnderWay {
    TurnNews News;
    game::PlayerCommand Taken; // that the player's record counts it

    void Note() const;
    /// Counts it, once, and forgets the note as soon as the disk has the rest.
    void Count() const;
    /// An answer may come after nobody waits for it any more.
    void CountIfItArrives() const;
    /// Of the session before.
    static platform::Errand<void> CountThoseThatArrived();
};

} // namespace client
