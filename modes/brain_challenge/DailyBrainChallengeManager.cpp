#include "modes/brain_challenge/DailyBrainChallengeManager.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "match/rules/MatchHooks.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

constexpr int reminderHour = 10;
constexpr const char* reminderTextKeys[] = {"daily_brain_challenge_01", "daily_brain_challenge_02",
                                            "daily_brain_challenge_03", "daily_brain_challenge_04"};

bool HasSeen(const std::string& flag) { return game::CheckFlag(*GameState::Player, flag); }

} // namespace

void DailyBrainChallengeManager::Init() {
    MatchHooks::TurnTaken.Add(*this, [](const TurnSummary& turn) {
        if (turn.Match.IsClassicMatch() && game::HasStartedBrain(BrainState()) &&
            !game::IsBrainTodayComplete(BrainState()))
            WrapErrors(Enqueue(game::CreateLogDailyBrainChallengeTimeCommand(turn.Seconds)));
    });
}

bool DailyBrainChallengeManager::IsUnlocked() const {
    return GameState::Player && game::IsBrainChallengeUnlocked(*GameState::Player, GameTime::Now());
}

bool DailyBrainChallengeManager::IsActive() const {
    return IsUnlocked() && game::HasStartedBrain(BrainState()) && !BrainState().challenge_completed() &&
           !game::IsBrainTodayComplete(BrainState());
}

Task<bool> DailyBrainChallengeManager::ShowDialogIfNeeded(bool maySuggest) const {
    if (!IsUnlocked() || HomeEntries::Get().isTutorialRunning()) co_return false;
    if (!maySuggest && !game::IsBrainTodayComplete(BrainState())) co_return false;
    if (!game::HasStartedBrain(BrainState()) && !HasSeen(game::BrainStartSeenFlag)) {
        if (co_await DailyBrainChallengeStartDialog::Display("auto_popup"))
            co_await DailyBrainChallengeStartedDialog::Display();
        co_return true;
    }
    if (game::IsBrainTodayComplete(BrainState())) {
        if (HasSeen(game::BrainCompletedSeenFlag)) co_return false;
        co_await DailyBrainChallengeCompletedDialog::Display("auto_popup");
        co_return true;
    }
    if (!game::HasStartedBrain(BrainState()) || HasSeen(game::BrainStartedSeenFlag)) co_return false;
    co_await DailyBrainChallengeStartedDialog::Display();
    co_return true;
}

void DailyBrainChallengeManager::ShowDialog() const {
    if (!game::HasStartedBrain(BrainState()))
        WrapErrors(DailyBrainChallengeStartDialog::Display("carousel"));
    else if (game::IsBrainTodayComplete(BrainState()))
        WrapErrors(DailyBrainChallengeCompletedDialog::Display("carousel"));
    else
        WrapErrors(DailyBrainChallengeStartedDialog::Display());
}

void DailyBrainChallengeManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    if (!IsUnlocked()) return;
    const game::Time now = GameTime::Now();
    game::Time reminderTime = NextClockTime(now, std::chrono::hours(reminderHour));
    if (platform::AreSameDay(ToLocalTime(reminderTime), ToLocalTime(now)) && game::IsBrainTodayComplete(BrainState()))
        reminderTime += std::chrono::days(1);
    schedule(reminderTime, "",
             Loc::alize(game::Notifications,
                        reminderTextKeys[size_t(platform::DayIndex(reminderTime)) % std::size(reminderTextKeys)]));
}

} // namespace client
