#pragma once

#include "match/turn/PlayedMatch.h"

namespace client {

/// The player is about to begin his turn with the card "Your turn!". Neither a newcomer's very first match nor a
/// survivor's round has one.
inline bool IsTurnCardDue(const PlayedMatch& played) {
    return played.Phase() == MatchPhase::MyTurn && !played.Turn().HasSeenTurnIntro && !played.Match().IsMiniMatch() &&
           played.Match().LocalType != game::LocalMatchType::SurvivorMode;
}

} // namespace client
