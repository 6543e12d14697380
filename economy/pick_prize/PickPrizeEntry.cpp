#include "economy/pick_prize/PickPrizeEntry.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/pick_prize/PickPrizeDialogs.h"
#include "economy/pick_prize/PickPrizeManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

void PickPrizeEntry::Describe(platform::Description& d) {
    using Entry = PickPrizeEntry;
    d.Bind<&Entry::stateSwitch, &Entry::source, &Entry::OnClicked>();
    d.Optional<&Entry::timerLabel>();
}

void PickPrizeEntry::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &PickPrizeEntry::Render);
    Render();
}

void PickPrizeEntry::Render() {
    if (!PickPrizeManager::Content()) return;
    const auto state = PickPrizeManager::State();
    stateSwitch->SetState(state.cooldown() ? "cooldown" : state.completed_count() ? "free" : "play");
    if (!timerLabel) return;
    if (state.cooldown())
        timerLabel->Show({.End = game::ToTime(state.cooldown_timestamp()),
                          .Format = &TimeLeftLabel::TwoParts,
                          .OnEnd = [this] { Render(); }});
    else
        timerLabel->Stop();
}

void PickPrizeEntry::OnClicked() { WrapErrors(PickPrizeManager::BeginPlay(source)); }

Task<bool> RemindOfPickPrize() {
    constexpr const char *timer = "PickPrizeReminderDialog_timer", *flag = "PickPrizeReminderDialog_flag";
    constexpr auto cooldown = std::chrono::hours(4);
    if (!PickPrizeManager::IsUnlocked()) co_return false;
    const auto state = PickPrizeManager::State();
    if (state.completed_count() > 0) co_return false;
    const auto createTimerCommand = [cooldown] {
        return game::CreateSetTimerCommand(timer, GameTime::Now() + cooldown);
    };
    const game::Player& player = *GameState::Player;
    // The first call for a new game only starts the cooldown. The reminder appears after the cooldown, unless the
    // player has completed the game by then.
    if (game::GetFlag(player, flag, -1) != int(state.id())) {
        WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(flag, int(state.id())), createTimerCommand()}));
        co_return false;
    }
    const auto next = game::TryGetTimerDateTime(player, timer);
    if (next && GameTime::Now() < *next && *next <= GameTime::Now() + cooldown) co_return false;
    WrapErrors(Enqueue(createTimerCommand()));
    Stats::Count(StatsAction::view_pap_reminder_pop_up);
    if (co_await HowToPlayDialog::Display(PickPrizeReminder)) co_await PickPrizeManager::BeginPlay("reminder");
    co_return true;
}

} // namespace client
