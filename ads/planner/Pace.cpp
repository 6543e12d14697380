#include "ads/planner/Pace.h"

#include "ads/ForcedPresentations.h"
#include "ads/planner/AdPacing.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"

namespace client {

static constexpr const char* eventAnnouncedFlag = "event_told_on_day";

/// The records of data/templates/pace.
static int RecordOf(Unasked kind) { return game::KnownETs::FirstPromptKind + int(kind); }

bool HasRoomFor(Unasked kind) {
    // No pacing in tests and screenshots.
    return GameState::Player &&
           (kind == Unasked::Due || game::FeatureHooks::AreTutorialsOff || ShouldShow(RecordOf(kind)));
}

void RecordPrompt(Unasked kind, bool wasTaken) {
    if (!GameState::Player) return;
    // Accepted help does not start its own long cooldown, which is for refusals.
    const int seen = RecordOf(kind == Unasked::Help && wasTaken ? Unasked::Due : kind);
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(GameState::Player->record, "", seen)));
    WrapErrors(Enqueue(game::CreateRecordForcedInterstitialResultCommand(RecordOf(kind), wasTaken)));
}

bool HasJustMetSomething() {
    constexpr std::int64_t aMoment = 60;
    const auto last = game::GetTimer(*GameState::Player,
                                     "AdTunSC_unasked"); // the cooldown that all records of data/templates/pace share
    const auto since = std::int64_t(platform::ToUnixTime(GameTime::Now())) - last;
    return since >= 0 && since < aMoment;
}

int MaxNewsMarks() {
    if (!GameState::Player || game::FeatureHooks::AreTutorialsOff) return std::numeric_limits<int>::max();
    const int days =
        1 + GameState::Player->record.recent_days_turns_played_size(); // the recent days of play, without today
    return days - int(HasJustMetSomething());
}

static int Today() { return game::LocalDayNumber(GameTime::Now()); }

bool HasRoomForEvent() {
    return HasRoomFor(Unasked::News) &&
           game::IsNewDay(Today(), game::GetFlag(GameState::Player->record, eventAnnouncedFlag, -9));
}

bool IsStillNews(platform::Time began) { return GameTime::Now() - began < std::chrono::days(3); }

void RecordEventPrompt() {
    RecordPrompt(Unasked::News);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(eventAnnouncedFlag, Today())));
}

} // namespace client
