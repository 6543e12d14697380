#include "app/TimeManager.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

/// Returns a function that prepares a player with this many claimed days. If `isDue`, the next day can be claimed now.
/// Otherwise the last of the claimed days was claimed today.
auto AfterDays(int claimed, bool isDue) {
    return [=](game::LivePlayer& player) {
        (*player.record.mutable_experiment_overrides())["feature_daily_login_calendar"] = 2;
        auto& state = *player.record.mutable_daily_login_calendar_state();
        state.set_is_eligible_v2(true);
        state.set_claimed_day(claimed);
        *state.mutable_next_claim_time() =
            game::ToTimestamp(GameTime::Now() + (isDue ? -std::chrono::hours(1) : std::chrono::hours(9)));
    };
}

const Samples loginCalendarSamples(
    "lobby/login_calendar",
    {
        {"DailyLoginCalendarDialog2", &DailyLoginCalendarDialog2::Display, AfterDays(2, true)},
        {"DailyLoginCalendarDialog2-claimed", &DailyLoginCalendarDialog2::Display, AfterDays(5, false)},
        {"DailyLoginCalendarDialog2-first-day", &DailyLoginCalendarDialog2::Display, AfterDays(0, false)},
    });

} // namespace
} // namespace client
