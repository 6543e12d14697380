#pragma once

#include "match/turn/MatchModel.h"

namespace client {

/// Whether the turn starts with the card "Your turn!". A newcomer's very first match and survivor rounds have none.
inline bool IsTurnCardDue(const MatchModel& model) {
    return model.Phase() == MatchPhase::StartingTurn && !model.Turn().HasSeenTurnIntro &&
           !model.Match().IsMiniMatch() && model.Match().LocalType != game::LocalMatchType::SurvivorMode;
}

} // namespace client
