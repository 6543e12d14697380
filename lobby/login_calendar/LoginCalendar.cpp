#include "lobby/login_calendar/LoginCalendar.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Grants.h"
#include "state/PuzzleDates.h"

namespace game {

namespace {

constexpr auto Day = std::chrono::hours(24);

/// Returns the next midnight in the player's time zone.
Time NextMidnight(const Player& player, Time now) {
    const std::chrono::seconds offset(player.utc_offset_seconds());
    return GetStartOfDay(now + offset) + Day - offset;
}

PlayerCommand CreateCommand(bool setEligible, bool isEligible, bool grantRewards) {
    DailyLoginCalendarClaimCommand payload;
    payload.set_set_eligible(setEligible);
    payload.set_is_eligible(isEligible);
    payload.set_grant_rewards(grantRewards);
    return Command(std::move(payload));
}

} // namespace

bool HasLoginCalendar(const Player& player) { return player.daily_login_calendar_state().is_eligible_v2(); }

bool IsNextCalendarDayDue(const Player& player, Time now) {
    const auto& state = player.daily_login_calendar_state();
    return !state.has_next_claim_time() || IsOver(ToTime(state.next_claim_time()), 2 * Day, now);
}

const DailyLoginCalendarReward* FindCalendarReward(const LivePlayer& player, int day) {
    const auto* calendar = FindComponent<DailyLoginCalendarComponent>(player, KnownETs::FeatureDailyLoginCalendar);
    return calendar && day >= 0 && day < calendar->daily_rewards_size() ? &calendar->daily_rewards(day) : nullptr;
}

PlayerCommand CreateStartLoginCalendarCommand(bool isEligible) { return CreateCommand(true, isEligible, false); }
PlayerCommand CreateClaimCalendarDayCommand(bool grantRewards) { return CreateCommand(false, false, grantRewards); }

PlayerCommandResult ExecuteCommand(const DailyLoginCalendarClaimCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    if (!command.set_eligible() && !HasLoginCalendar(player)) return ErrorResult("not eligible for feature");
    auto& state = *player.mutable_daily_login_calendar_state();
    if (command.set_eligible()) {
        state.set_claimed_day(0);
        state.set_is_eligible_v2(command.is_eligible());
        *state.mutable_next_claim_time() = ToTimestamp(NextMidnight(player, scope.now));
        return OkResult();
    }
    GenericGrantsCommandResult grants;
    // The next day of the calendar cannot be claimed before midnight.
    if (!IsNextCalendarDayDue(player, scope.now)) return OkResult(std::move(grants));
    const auto* reward = command.grant_rewards() ? FindCalendarReward(scope.player, state.claimed_day()) : nullptr;
    state.set_claimed_day(state.claimed_day() + 1);
    *state.mutable_next_claim_time() = ToTimestamp(NextMidnight(player, scope.now));
    if (reward)
        grants = ProcessGrants(scope.player, reward->rewards(), scope.now,
                               scope.CreateContext(GrantContextType::DailyLoginCalendar))
                     .ToCommandResult();
    return OkResult(std::move(grants));
}

void AddLoginCalendarCommands(CommandTable& commands) { commands.Add<DailyLoginCalendarClaimCommand>(); }

} // namespace game
