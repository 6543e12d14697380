#pragma once

#include "match/board/BoardPart.h"

namespace client {

/// The player is done: his letters are judged, the match is stored, and the turn is shown.
class TurnEnd : public BoardPart {
public:
    platform::Task<void> SubmitTurn();

private:
    platform::Task<void> BeginScoringSequence();
};

} // namespace client
