#include "devtools/DeveloperTools.h"
#include "lobby/login_calendar/DailyLoginCalendarDialog2.h"
#include "state/LivePlayer.h"

namespace client {
namespace {

const DeveloperTools loginCalendarTools([](DeveloperTools& tools) {
    tools.Button("Login calendar", [] { WrapErrors(DailyLoginCalendarDialog2::Display()); });
    tools.Button("Next calendar day", [] { RunAction("NextCalendarDay"); });
    tools.Action("NextCalendarDay", [](auto&, game::CommandScope& scope) {
        auto& state = *scope.player.record.mutable_daily_login_calendar_state();
        state.set_is_eligible_v2(true);
        *state.mutable_next_claim_time() = game::ToTimestamp(scope.now);
    });
});

} // namespace
} // namespace client
