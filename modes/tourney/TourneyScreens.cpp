#include "modes/tourney/TourneyScreens.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

namespace {

constexpr auto boosterDuration = std::chrono::minutes(30);

std::string LeagueOf(const EventInstance& event) { return WeekendPointsTourneyManager::GetTourneyLeagueId(event); }

/// Returns a title such as "Genius tourney".
std::string TitleOf(const EventInstance& event) {
    const std::string league = LeagueOf(event);
    return league.empty() ? Loc::alize(game::Events, event.Presentation.FullNameKey)
                          : Loc::alize("wpt_league_header_" + league);
}

/// Formats the time with days, hours, minutes and seconds, such as "1d 2h 14m 5s".
std::string FormatAllUnits(TimeSpan left) { return FormatTime(left, 4); }

} // namespace

/// Logs the player's result and the distance to the leader for analytics. Continues even if the player closes the
/// dialog.
static platform::DetachedTask<void> LogTourneyResult(EventInstance event, int place, int score) {
    const auto board = co_await EventService().GetLeaderboardForEvent(event);
    const int leaderScore = board && !board->Members.empty() ? int(board->Members.front().Score) : score;
    Stats::Count(StatsAction::view_wpt_over, {{StatsProp::type, LeagueOf(event)},
                                              {StatsProp::rank, place},
                                              {StatsProp::score, score},
                                              {StatsProp::points_behind_leader, leaderScore - score}});
}

platform::DetachedTask<std::optional<EventResult>> ClaimTourney(EventInstance event) {
    auto result = co_await ClaimEventPrize(std::move(event));
    if (result && result->IsNew && result->Place == 1)
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::FirstPlacePointsTourney, {}));
    co_return result;
}

Task<void> ShowTourneyOver(EventResult result) {
    const int score = EventService().GetScore(result.Event);
    Stats::Count(StatsAction::weekend_tourney_end_pop_up,
                 {{StatsProp::position, result.Place}, {StatsProp::amount, score}});
    WrapErrors(LogTourneyResult(result.Event, result.Place, score));
    co_await EventRewardsDialog::Display(std::move(result), "UI/Dialogs/WeekendPointsTourneyOverDialog");
}

// --- The announcement, before and after the start

Task<bool> WeekendPointsTourneyStartDialog::Display(EventInstance event) {
    return ShowForAnswer<bool>("UI/Dialogs/WeekendPointsTourneyStartDialog", std::move(event));
}

void WeekendPointsTourneyStartDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WeekendPointsTourneyStartDialog::bodyText1, &WeekendPointsTourneyStartDialog::bodyText2,
           &WeekendPointsTourneyStartDialog::timerLabel>();
    d.Optional<&WeekendPointsTourneyStartDialog::statusStateSwitch, &WeekendPointsTourneyStartDialog::leagueStateSwitch,
               &WeekendPointsTourneyStartDialog::Prizes>();
}

void WeekendPointsTourneyStartDialog::Show() {
    Render();
    const auto& event = GetSubject<EventInstance>();
    Stats::Count(event.HasStarted() ? StatsAction::view_wpt_started : StatsAction::view_wpt_qualified,
                 {{StatsProp::type, LeagueOf(event)}});
}

/// Shows the state of the tourney. Runs again when the tourney begins, and closes the dialog when it ends.
void WeekendPointsTourneyStartDialog::Render() {
    const auto& event = GetSubject<EventInstance>();
    if (event.HasEnded()) return Close();
    ObserveRun(*this, [&event] { return Run{event.HasStarted(), event.HasEnded()}; }, [this] { Render(); });
    const std::string league = LeagueOf(event);
    const bool hasStarted = event.HasStarted();
    SafeSetText(bodyText1, game::General, "weekendpointstourneystartdialog_bodytext1",
                {{"wpt_league_header", TitleOf(event)}});
    SafeSetText(bodyText2, game::General, "weekendpointstourneystartdialog_bodytext2",
                {{"league", league.empty() ? "" : Loc::alize("wpt_league_" + league)}});
    SafeSetState(statusStateSwitch, hasStarted ? "started" : "upcoming");
    SafeSetState(leagueStateSwitch, league);
    timerLabel->Show({.End = hasStarted ? event.EndsOn : event.StartsOn,
                      .TextKey = hasStarted ? "event_ends_in" : "event_starts_in",
                      .Format = &FormatAllUnits,
                      .AtEnd = TimeLeftLabel::EndText::Nothing});
    if (!event.PrizeTiers.empty())
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Prizes, event.PrizeTiers.front().Rewards);
}

// --- The screen of a running tourney

void WeekendPointsTourneyView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&WeekendPointsTourneyView::Ranking>();
    d.Optional<&WeekendPointsTourneyView::stateSwitch, &WeekendPointsTourneyView::boosterStateSwitch,
               &WeekendPointsTourneyView::boosterTimerLabel, &WeekendPointsTourneyView::ActivateBooster>();
}

void WeekendPointsTourneyView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    event.reset();
    Render();
    Stats::Count(StatsAction::weekend_tourney_view_ui, {{StatsProp::trigger, "banner"}});
}

/// Updates the screen. If the player is no longer in a tourney, the screen keeps showing the last one.
void WeekendPointsTourneyView::Render() {
    ObserveRun(*this, &WeekendPointsTourneyManager::CurrentRun, [this] { Render(); });
    UpdateBooster();
    if (auto registeredEvent = ServiceLocator::WeekendPointsTourney->FindRegisteredEvent())
        event = std::move(registeredEvent);
    SafeSetState(stateSwitch, event ? LeagueOf(*event) : "pro");
    Ranking->Setup(event);
}

void WeekendPointsTourneyView::OnFrame() {
    if (boosterStateSwitch && boosterStateSwitch->State() == "activated" &&
        !WeekendPointsTourneyManager::BoosterEndTime())
        UpdateBooster();
}

void WeekendPointsTourneyView::UpdateBooster() {
    ObserveVideos(*this, [this] { UpdateBooster(); });
    const auto boosterEnd = WeekendPointsTourneyManager::BoosterEndTime();
    const auto event = ServiceLocator::WeekendPointsTourney->FindRegisteredEvent();
    const bool canWatch = event && game::FeatureHooks::IsRewardedVideoAvailable();
    SafeSetState(boosterStateSwitch, boosterEnd ? "activated" : canWatch ? "activate" : "none");
    if (boosterEnd && boosterTimerLabel)
        boosterTimerLabel->Show(
            {.End = event ? std::min(*boosterEnd, event->EndsOn) : *boosterEnd, .Format = &TimeLeftLabel::TwoParts});
}

Task<void> WeekendPointsTourneyView::BeginActivateBooster() {
    const ReentrancyGuard guard(isWatching);
    if (!guard) co_return;
    game::RewardedVideoOffer offer{.Reason = "weekend_points_tourney_booster",
                                   .Placement = "weekend_points_tourney_booster",
                                   .RewardedAmount = -1};
    offer.Reward = {game::CreateSetTimerCommand(TourneyBoosterTimer, GameTime::Now() + boosterDuration),
                    game::CreateSetFlagCommand("wpt_booster_prompt", 0)};
    co_await game::FeatureHooks::WatchRewardedVideo(std::move(offer));
    UpdateBooster();
}

// --- At home

void WeekendPointsTourneyCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&WeekendPointsTourneyCarouselItem::statusStateSwitch, &WeekendPointsTourneyCarouselItem::timerLabel,
           &WeekendPointsTourneyCarouselItem::OnClicked>();
    d.Optional<&WeekendPointsTourneyCarouselItem::titleText, &WeekendPointsTourneyCarouselItem::rankText,
               &WeekendPointsTourneyCarouselItem::scoreText>();
}

void WeekendPointsTourneyCarouselItem::Setup() {
    event = ServiceLocator::WeekendPointsTourney ? ServiceLocator::WeekendPointsTourney->FindRegisteredEvent()
                                                 : std::nullopt;
    if (!event) return;
    wasUpcoming = !event->HasStarted();
    statusStateSwitch->SetState(wasUpcoming ? "upcoming" : "started");
    SafeSetText(titleText, TitleOf(*event));
    timerLabel->Show({.End = wasUpcoming ? event->StartsOn : event->EndsOn,
                      .TextKey = wasUpcoming ? "event_starts_in" : "event_ends_in",
                      .Format = &FormatAllUnits,
                      .AtEnd = TimeLeftLabel::EndText::Nothing});
    SafeSetText(scoreText, FormatNumber(EventService().GetScore(*event)));
    if (!wasUpcoming) WrapErrors(UpdateLeaderboard());
}

void WeekendPointsTourneyCarouselItem::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (now < nextUpdate && !(event && wasUpcoming && event->HasStarted())) return;
    nextUpdate = now + platform::Seconds(60);
    Setup();
}

Task<void> WeekendPointsTourneyCarouselItem::UpdateLeaderboard() {
    const auto board = co_await EventService().GetLeaderboardForEvent(*event);
    if (!board || !board->Me) co_return;
    SafeSetText(rankText, FormatRank(board->Me->Rank + 1));
    SafeSetText(scoreText, FormatNumber(board->Me->Score));
}

void WeekendPointsTourneyCarouselItem::OnClicked() {
    if (event) WrapErrors(ServiceLocator::WeekendPointsTourney->Open(*event));
}

} // namespace client
