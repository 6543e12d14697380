#pragma once

#include "match/turn/MatchModel.h"

namespace client {

/// Whether the card "Your turn!" is due now. Mini matches and survivor rounds have no such card.
inline bool IsTurnCardDue(const MatchModel& model) {
    return model.Phase() == MatchPhase::StartingTurn && !model.Turn().HasSeenTurnIntro &&
           !model.Match().IsMiniMatch() && model.Match().LocalType != game::LocalMatchType::SurvivorMode;
}

} // namespace client
