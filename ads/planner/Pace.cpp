#include "ads/planner/Pace.h"

#include "ads/ForcedPresentations.h"
#include "ads/planner/AdPacing.h"
#include "app/GameState.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"

namespace client {

/// The records of data/templates/pace.
static int RecordOf(Unasked kind) {
    constexpr int due = 170050;
    return due + int(kind);
}

bool HasRoomFor(Unasked kind) {
    // Who does without lessons tests single things.
    return GameState::Player &&
           (kind == Unasked::Due || game::FeatureHooks::AreLessonsOff || ShouldShow(RecordOf(kind)));
}

void NoteUnasked(Unasked kind, bool wasTaken) {
    if (!GameState::Player) return;
    const int etid = RecordOf(kind);
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(GameState::Player->record, "", etid)));
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialResultCommand(etid, wasTaken)));
}

} // namespace client
