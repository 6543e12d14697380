#include "modes/tourney/LeagueEvent.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "modes/events/GameEventManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "platform/motion/Move.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr platform::Seconds tickInterval = 1s;

std::optional<EventInstance> FindRunningTourney() {
    const auto& tourney = ServiceLocator::WeekendPointsTourney;
    auto event = tourney && GameState::Player ? tourney->FindRegisteredEvent() : std::nullopt;
    return event && event->HasStarted() ? event : std::nullopt;
}

} // namespace

// --- The bar

void LeagueEventBar::Describe(platform::Description& d) {
    using Bar = LeagueEventBar;
    d.Bind<&Bar::container, &Bar::titleTextAnimated, &Bar::scoreText, &Bar::eventIcon, &Bar::boosterIcon,
           &Bar::OnClicked>();
}

void LeagueEventBar::OnEnabled() {
    const auto previousEvent = std::exchange(event, std::nullopt);
    Setup();
    if (!event) return;
    const int score = EventService().GetScore(*event);
    const bool hasScoreRisen = previousEvent && previousEvent->UniqueId == event->UniqueId && score > shownScore;
    shownScore = score;
    if (hasScoreRisen) ShowNewScore();
}

/// Refreshes once a second, since the tourney or the booster for double points may begin or end.
void LeagueEventBar::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick >= tickInterval) Setup();
}

void LeagueEventBar::Setup() {
    lastTick = platform::MainLoop::Get().RealTime();
    event = FindRunningTourney();
    container->SetActive(event.has_value());
    if (!event) return;
    titleTextAnimated->SetText(Loc::alize(game::Events, event->Presentation.ShortNameKey));
    const bool isDouble = WeekendPointsTourneyManager::BoosterEndTime().has_value();
    boosterIcon->SetActive(isDouble);
    eventIcon->node->SetActive(!isDouble);
    if (const std::string& icon = event->Presentation.ScoreIconPrefab; !isDouble && !icon.empty())
        SafeSetSprite(eventIcon, icon);
    scoreText->SetText(FormatNumber(EventService().GetScore(*event)));
}

void LeagueEventBar::ShowNewScore() {
    titleTextAnimated->PlayImmediate();
    PlayClip("AwardPopup");
    PunchScale(*scoreText->node, {.6f, .6f, 0}, 500ms);
    PunchScale(*eventIcon->node, {.6f, .6f, 0}, 500ms);
}

void LeagueEventBar::OnClicked() {
    if (event) WrapErrors(LeagueEventDetailsDialog::Display(*event));
}

// --- The details

Task<bool> LeagueEventDetailsDialog::Display(EventInstance event) {
    return ShowForAnswer<bool>("UI/Events/LeagueEventDetailsDialog", std::move(event));
}

void LeagueEventDetailsDialog::Describe(platform::Description& d) {
    using Dialog = LeagueEventDetailsDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::titleText, &Dialog::rankText, &Dialog::scoreText, &Dialog::rulesText, &Dialog::PhaseSwitch,
           &Dialog::timeRemainingLabel, &Dialog::OnOkClicked, &Dialog::OnLeaderboardButtonClicked>();
}

void LeagueEventDetailsDialog::Show() {
    const auto& event = GetSubject<EventInstance>();
    titleText->SetText(Loc::alize(game::Events, event.Presentation.FullNameKey));
    rulesText->SetText(Loc::alize(game::Events, event.Presentation.ShortRulesKey));
    scoreText->SetText(EventService().HasRegistered(event.UniqueId) ? FormatNumber(EventService().GetScore(event))
                                                                    : "–");
    const auto knownPlace = EventService().GetKnownPlace(event);
    rankText->SetText(FormatRank(knownPlace.value_or(0)));
    WrapErrors(ShowPlace());
    Render();
    Stats::Count(StatsAction::event_dialog_shown, EventService().GetEventProperties(event));
}

/// Loads the player's current place from the service and shows it, since the cached place may be outdated.
Task<void> LeagueEventDetailsDialog::ShowPlace() {
    const auto board = co_await EventService().GetLeaderboardForEvent(GetSubject<EventInstance>());
    if (board && board->Me) rankText->SetText(FormatRank(board->Me->Rank + 1));
}

void LeagueEventDetailsDialog::Render() {
    const auto& event = GetSubject<EventInstance>();
    ObserveRun(*this, [&event] { return Run{event.UniqueId, event.HasEnded()}; }, [this] { Render(); });
    PhaseSwitch->SetState(event.HasEnded() ? "finished" : "active");
    if (!event.HasEnded())
        timeRemainingLabel->Show({.End = event.EndsOn,
                                  .TextKey = "event_ends_in",
                                  .Format = &TimeLeftLabel::TwoParts,
                                  .AtEnd = TimeLeftLabel::EndText::Nothing});
}

void LeagueEventDetailsDialog::OnLeaderboardButtonClicked() {
    Close();
    WrapErrors(LeaderboardDialog::Display("league_event"));
}

} // namespace client
