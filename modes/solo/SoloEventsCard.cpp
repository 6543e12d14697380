#include "modes/solo/SoloEventsCard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/rules/SoloTime.h"
#include "modes/solo/SoloModeManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/BaseScene.h"
#include "ui/ObservedRun.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

namespace {

constexpr const char* SOLO_TAB_BADGE_FLAG = "solo_mode_tab_badge";

} // namespace

bool HasUnseenSoloPuzzle() {
    const auto& manager = ServiceLocator::SoloModeManager;
    return manager && manager->IsSoloModeUnlocked() &&
           game::GetFlag(GameState::Player->record, SOLO_TAB_BADGE_FLAG, -1) < SoloModeManager::Today();
}

void SoloEventsCard::Describe(platform::Description& d) {
    d.Bind<&SoloEventsCard::MetaSwitch, &SoloEventsCard::ProgressSwitch, &SoloEventsCard::monthButton,
           &SoloEventsCard::monthBar, &SoloEventsCard::CalendarDayDateLabel, &SoloEventsCard::CalendarRibbonLabel,
           &SoloEventsCard::LeagueRewards, &SoloEventsCard::TodayCheck, &SoloEventsCard::Stars,
           &SoloEventsCard::TimerLabel>();
    d.Bind<&SoloEventsCard::OnPlaySoloClicked, &SoloEventsCard::OnPlaySoloMetaClicked,
           &SoloEventsCard::OnPlaySoloHelpClicked>();
}

void SoloEventsCard::OnEnabled() {
    if (GameState::Player && ServiceLocator::SoloModeManager) RenderSolo();
}

void SoloEventsCard::RenderSolo() {
    ObserveRun(*this, &CurrentDay, [this] { RenderSolo(); });
    if (HasUnseenSoloPuzzle())
        WrapErrors(Enqueue(game::CreateSetFlagCommand(SOLO_TAB_BADGE_FLAG, SoloModeManager::Today())));
    const auto now = GameTime::NowLocal();
    const auto* board = SoloModeManager::GetGameStateForDay(SoloModeManager::Today());
    const bool isDone = board && board->is_complete();
    SafeSetText(CalendarDayDateLabel,
                std::to_string(unsigned(std::chrono::year_month_day(platform::DayOf(now)).day())));
    SafeSetText(CalendarRibbonLabel, SoloModeManager::FormatDay(SoloModeManager::Today()));
    SafeSetActive(TodayCheck, isDone);
    monthButton->SetState(isDone ? "done" : "play");
    const auto& starsPerDay = GameState::Player->record.solo_game_state().meta_state().stars_earned_per_day();
    const auto todaysStars = starsPerDay.find(SoloModeManager::Today());
    const int stars =
        std::max(board ? board->stars_earned() : 0, todaysStars == starsPerDay.end() ? 0 : todaysStars->second);
    for (size_t i = 0; i < Stars.size(); ++i) SafeSetActive(Stars[i], int(i) < stars);

    TimerLabel->Show({.End = game::NextLocalMidnight(GameTime::Now()),
                      .TextKey = "solo_meta_calendar_footer",
                      .Format = &TimeLeftLabel::TwoParts});
    MetaSwitch->SetState(SoloModeManager::IsSoloMetaEnabled() ? "meta" : "nometa");
    if (SoloModeManager::IsSoloMetaEnabled()) return monthBar->Render();
    ProgressSwitch->SetState(isDone ? "wait" : "play");
    RenderLeaguePoints();
}

/// Shows the league points that the player would earn by completing today's board now.
void SoloEventsCard::RenderLeaguePoints() {
    const auto* board = SoloModeManager::GetGameStateForDay(SoloModeManager::Today());
    const auto difficulty = ServiceLocator::SoloModeManager->GetDifficultyForDay(SoloModeManager::Today());
    const auto* limits = game::SoloStarLimits(*GameState::Player, difficulty);
    int stars = 3;
    if (board && !board->is_complete() && limits) {
        const auto seconds = board->time_played_ms() / 1000;
        stars = seconds > limits->time_limit_2_stars_seconds()   ? 1
                : seconds > limits->time_limit_3_stars_seconds() ? 2
                                                                 : 3;
    }
    SafeSetText(LeagueRewards, AmountText(SoloModeManager::GetLeagueCupsForSolo(difficulty, stars)));
}

void SoloEventsCard::OnPlaySoloClicked() {
    const bool hasFinishedTutorial = game::IsUXScriptComplete(GameState::Player->record, KnownETs::FtueSoloGame);
    WrapErrors(ServiceLocator::SoloModeManager->Begin(SoloModeManager::Today(), hasFinishedTutorial));
}
void SoloEventsCard::OnPlaySoloMetaClicked() {
    WrapErrors(ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("SoloMetaView"));
}
void SoloEventsCard::OnPlaySoloHelpClicked() { WrapErrors(SoloGameHowToPlayDialog::Display()); }

} // namespace client
