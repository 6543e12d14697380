#include "social/teams/TeamEvents.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "services/social/SocialManager.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamRules.h"
#include "state/ISimulationManager.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Task;

namespace {

EventManager* Events() { return ServiceLocator::Social ? ServiceLocator::Social->Events.get() : nullptr; }

/// Returns the run of the current or next team event. Before the event starts, its run counts as over, since the player
/// cannot take part yet.
Run GetCurrentEventRun() {
    const auto& events = ServiceLocator::TeamEventManager;
    const auto event = events ? events->FindEvent() : std::nullopt;
    return event ? Run{event->UniqueId, !event->HasStarted()} : Run();
}

} // namespace

std::optional<EventInstance> TeamEventManager::FindEvent(EventType type, bool isRunning) const {
    // The catalog is sorted by end time, so the first suitable event is the one that ends first.
    for (const EventInstance& event : Events() ? Events()->Catalog() : std::vector<EventInstance>())
        if (event.Type == type && event.IsJoinedBy(RulesOf(type).Name) && !event.HasEnded() &&
            event.HasStarted() == isRunning &&
            game::CheckRequirements(event.Requirements, *GameState::Player, GameTime::Now()))
            return event;
    return std::nullopt;
}

std::optional<EventInstance> TeamEventManager::FindEvent() const {
    for (const bool isRunning : {true, false})
        for (const EventType type : {EventType::TeamEventBest, EventType::TeamEventTotal})
            if (auto event = FindEvent(type, isRunning)) return event;
    return std::nullopt;
}

void TeamEventManager::SubmitLeaderboardScore(EventType type, int newScore) const {
    const auto event = FindEvent(type);
    if (!event) return;
    const int points = type == EventType::TeamEventBest ? newScore - Events()->GetScore(*event) : newScore;
    if (points < 1) return;
    Events()->AddPoints(*event, points);
    WrapErrors(Enqueue(game::CreateTeamEventBeginCommand(event->UniqueId)));
}

Task<void> TeamEventManager::OnSessionStart(bool) {
    std::vector<std::int64_t> removedEvents;
    for (const auto& [id, state] : GameState::Player->record.team_event_states())
        if (!Events() ||
            std::ranges::find(Events()->Catalog(), id, &EventInstance::UniqueId) == Events()->Catalog().end())
            removedEvents.push_back(id);
    if (!removedEvents.empty() && Events() && !ServiceLocator::Social->IsOffline())
        co_await Enqueue(game::CreateTeamEventCleanupCommand(removedEvents));
}

// --- The ranking of teams

void TeamRankingCell::Describe(platform::Description& d) {
    using Cell = TeamRankingCell;
    ListCellItem::Describe(d);
    d.Bind<&Cell::RankLabel, &Cell::TeamName, &Cell::ScoreLabel, &Cell::Emblem, &Cell::MyDetails>();
}

void TeamRankingCell::OnNewDataReceived() {
    const auto& row = DataAs<TeamRankingRow>();
    const Team* myTeam = ServiceLocator::Teams->MyTeam();
    RankLabel->SetText(FormatNumber(row.Rank));
    TeamName->SetText(EscapeUntrustedText(TeamNameWithoutSuffix(row.Team.TeamName), 40));
    ScoreLabel->SetText(FormatNumber(row.Score));
    Emblem->LoadEmblem(row.Team.TeamId, row.Team.TeamEmblem, true);
    MyDetails->SetActive(myTeam && myTeam->TeamId == row.Team.TeamId);
}

// --- The page of the team event

void TeamEventView::Describe(platform::Description& d) {
    using View = TeamEventView;
    d.Bind<&View::TeamEventActiveState, &View::rankingSwitch, &View::UpcomingEventTimer, &View::ActiveEventTimer,
           &View::TeamLeaderboardView, &View::GlobalLeaderboardView, &View::InterTeamTab, &View::eventName,
           &View::eventRules, &View::firstPrize, &View::prizes, &View::OnTeamTabClicked,
           &View::OnInterTeamTabClicked>();
}

void TeamEventView::Render() {
    if (!std::exchange(isListInitialized, true)) GlobalLeaderboardView->Init();
    ObserveRun(*this, &GetCurrentEventRun, [this] { Render(); });
    event = ServiceLocator::TeamEventManager->FindEvent();
    const bool isRunning = event && event->HasStarted();
    TeamEventActiveState->SetState(isRunning ? "event" : event ? "soon_event" : "no_event");
    if (event)
        (isRunning ? ActiveEventTimer : UpcomingEventTimer)
            ->Show({.End = isRunning ? event->EndsOn : event->StartsOn,
                    .Format = [](TimeSpan left) { return FormatTime(left, 4); }});
    if (!isRunning) return;
    SafeSetText(eventName, game::Events, event->Presentation.FullNameKey);
    SafeSetText(eventRules, game::Events, event->Presentation.ShortRulesKey);
    SafeSetActive(eventRules, !event->Presentation.ShortRulesKey.empty());
    SafeSetActive(firstPrize, !event->PrizeTiers.empty());
    if (!event->PrizeTiers.empty())
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(prizes, event->PrizeTiers.front().Rewards);
    const json::object* rules = SafeGetDict(event->Configuration, "TeamConfig");
    InterTeamTab->SetActive(rules && SafeGetBool(*rules, "HasInterTeamLeaderboard"));
    TeamLeaderboardView->Show(CreateEventRanking(*event));
    ShowRanking("players");
}

void TeamEventView::ShowRanking(const std::string& rankingName) {
    rankingSwitch->SetState(rankingName);
    if (rankingName == "teams") WrapErrors(LoadTeamRanking());
}

Task<void> TeamEventView::LoadTeamRanking() {
    const EventInstance shownEvent = *event;
    co_await Events()->GetLeaderboardForEvent(shownEvent); // loads the rankings of players and of teams
    const EventManager::LeaderboardPtr board = Events()->FindTeamLeaderboard(shownEvent.UniqueId);
    if (!board) co_return;
    std::vector<std::int64_t> ids;
    for (const EventLeaderboardMember& member : board->Members) ids.push_back(member.PlayerId);
    const auto teams = co_await ServiceLocator::Teams->Service().GetTeamSummaries(std::move(ids));
    if (teams) ShowTeamRanking(*board, *teams);
}

void TeamEventView::ShowTeamRanking(const EventLeaderboard& board, const std::vector<TeamSummary>& teams) {
    ListItems rows;
    for (const TeamSummary& team : teams) {
        const auto standing = std::ranges::find(board.Members, team.TeamId, &EventLeaderboardMember::PlayerId);
        if (standing == board.Members.end()) continue;
        const auto row = std::make_shared<TeamRankingRow>();
        row->Team = team;
        row->Rank = standing->Rank + 1;
        row->Score = standing->Score;
        rows.push_back(row);
    }
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return dynamic_cast<TeamRankingRow&>(*row).Rank; });
    GlobalLeaderboardView->Populate(std::move(rows));
}

} // namespace client
