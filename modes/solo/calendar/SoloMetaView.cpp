#include "modes/solo/calendar/SoloMetaView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"
#include "state/FeatureHooks.h"
#include "state/PuzzleDates.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void SoloMetaView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&SoloMetaView::soloMetaCalendar, &SoloMetaView::monthBar, &SoloMetaView::StreakContainer,
           &SoloMetaView::StreakXContainer, &SoloMetaView::StreakAmountLabel, &SoloMetaView::nextPuzzleLabel,
           &SoloMetaView::buttonSwitch, &SoloMetaView::buttonLabel>();
    d.Bind<&SoloMetaView::OnPlayClicked, &SoloMetaView::OnHelpClicked, &SoloMetaView::OnClaimRewardsClicked>();
}

void SoloMetaView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Render();
}

void SoloMetaView::OnShown(bool back) {
    ScreenView::OnShown(back);
    monthBar->RefreshBouncers();
    WrapErrors(ClaimRewards(true));
}

void SoloMetaView::Render() {
    if (!GameState::Player) return;
    ObserveRun(*this, &CurrentDay, [this] {
        Render();
        WrapErrors(ClaimRewards(true)); // claims the chests of last month if a new month has begun
    });
    soloMetaCalendar->Render();
    monthBar->Render();
    RenderStreak();
    RenderPlayButton();
    nextPuzzleLabel->Show({.End = game::NextLocalMidnight(GameTime::Now()),
                           .TextKey = "solo_meta_calendar_footer",
                           .Format = &TimeLeftLabel::TwoParts});
}

void SoloMetaView::RenderStreak() {
    const auto now = GameTime::Now();
    const game::Player& player = GameState::Player->record;
    const auto& meta = player.solo_game_state().meta_state();
    const int streak = meta.current_streak() > 0 ? meta.current_streak() : meta.prev_streak();
    const bool hasLapsed = game::HasSoloStreakLapsed(player, now);
    const bool isLost = hasLapsed && game::SoloStreakToKeep(player, now) == 0;
    SafeSetActive(StreakContainer, game::IsSoloStreakShown(*GameState::Player, now) && streak > 0 &&
                                       meta.has_streak_expires_after() && !isLost);
    SafeSetActive(StreakXContainer, hasLapsed);
    SafeSetText(StreakAmountLabel, game::General, "solo_streak", {{"streak", std::to_string(streak)}});
}

/// Chooses the board that the play button opens: a free one or, if there is none, the latest one of this month that the
/// player has not begun.
void SoloMetaView::RenderPlayButton() {
    const int today = game::LocalDayNumber(GameTime::Now());
    const int monthStart =
        today + 1 - int(unsigned(std::chrono::year_month_day(platform::DayOf(GameTime::NowLocal())).day()));
    dayIndexForPlayButton = ServiceLocator::SoloModeManager->GetPlayableFreeDayIndex();
    const bool isFree = dayIndexForPlayButton >= 0;
    for (int day = today - 1; !isFree && day >= monthStart && dayIndexForPlayButton < 0; --day)
        if (!SoloModeManager::GetGameStateForDay(day)) dayIndexForPlayButton = day;
    buttonSwitch->SetState(isFree ? "playFree" : dayIndexForPlayButton >= 0 ? "playAd" : "off");
    if (dayIndexForPlayButton >= 0)
        SafeSetText(buttonLabel, game::General, "solo_meta_calendar_button",
                    {{"date", SoloModeManager::FormatDay(dayIndexForPlayButton)}});
}

void SoloMetaView::OnPlayClicked() {
    if (dayIndexForPlayButton < 0) return;
    auto& manager = *ServiceLocator::SoloModeManager;
    if (buttonSwitch->State() == "playFree")
        WrapErrors(manager.Begin(dayIndexForPlayButton, true));
    else if (game::FeatureHooks::IsRewardedVideoAvailable())
        WrapErrors(manager.Begin(dayIndexForPlayButton, true, SoloPayment::Video));
    else
        // No video is available, so the player can pay with coins.
        WrapErrors(SoloGameMetaReplayDialog::Display(dayIndexForPlayButton));
}

void SoloMetaView::OnHelpClicked() { WrapErrors(SoloGameHowToPlayDialog::Display()); }

platform::Task<void> SoloMetaView::ClaimRewards(bool onlyOfPastMonths) {
    const auto chests = monthBar->ClaimableChests();
    if (co_await ServiceLocator::SoloModeManager->ClaimChests(onlyOfPastMonths))
        for (const int chest : chests)
            Stats::Count(StatsAction::solo_meta_reward_claim, {{StatsProp::reward_tier, chest}});
    monthBar->Render();
    monthBar->RefreshBouncers();
}

} // namespace client
