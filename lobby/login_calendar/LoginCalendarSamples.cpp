#include "app/GameState.h"
#include "app/TimeManager.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

/// Opens the calendar with so many days claimed; the next one waits, or was claimed today.
platform::Task<void> Open(int claimed, bool isDue) {
    co_await Enqueue(game::CreateSetExperimentOverridesCommand({{"feature_daily_login_calendar", 2}}));
    auto& state = *GameState::Player->record.mutable_daily_login_calendar_state();
    state.set_is_eligible_v2(true);
    state.set_claimed_day(claimed);
    *state.mutable_next_claim_time() =
        game::ToTimestamp(GameTime::Now() + (isDue ? -std::chrono::hours(1) : std::chrono::hours(9)));
    co_await DailyLoginCalendarDialog2::Display();
}

const Samples loginCalendarSamples("lobby/login_calendar",
                                   {
                                       {"DailyLoginCalendarDialog2", [] { return Open(2, true); }},
                                       {"DailyLoginCalendarDialog2-claimed", [] { return Open(5, false); }},
                                       {"DailyLoginCalendarDialog2-first-day", [] { return Open(0, false); }},
                                   });

} // namespace
} // namespace client
