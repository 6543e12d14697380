#pragma once

#include "match/turn/PlayedMatch.h"

namespace client {

/// Whether the turn starts with the card "Your turn!". A newcomer's very first match and survivor rounds have none.
inline bool IsTurnCardDue(const PlayedMatch& played) {
    return played.Phase() == MatchPhase::MyTurn && !played.Turn().HasSeenTurnIntro && !played.Match().IsMiniMatch() &&
           played.Match().LocalType != game::LocalMatchType::SurvivorMode;
}

} // namespace client
