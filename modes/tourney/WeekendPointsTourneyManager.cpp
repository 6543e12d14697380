#include "modes/tourney/WeekendPointsTourneyManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/EndedRanking.h"
#include "match/rules/MatchHooks.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "modes/tourney/LeagueEvent.h"
#include "modes/tourney/TourneyScreens.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;
namespace KnownETs = game::KnownETs;

namespace {

/// Returns the tourneys that have not ended, with running ones first.
std::vector<const EventInstance*> Tourneys() {
    std::vector<const EventInstance*> events;
    if (!WeekendPointsTourneyManager::IsUnlocked() || !ServiceLocator::Events) return events;
    for (const EventInstance* event : ServiceLocator::Events->FindEligibleEvents())
        if (event->Type == EventType::League && !event->HasEnded()) events.push_back(event);
    std::ranges::stable_partition(events, [](auto* event) { return event->HasStarted(); });
    return events;
}

/// Whether the event begins within a day, or has already begun.
bool CanBeJoined(const EventInstance& event) { return event.StartsOn - GameTime::Now() < std::chrono::hours(24); }

Task<void> ShowTourneyEnd(EventResult result) {
    if (result.Event.Type == EventType::League)
        co_await ShowTourneyOver(std::move(result));
    else
        co_await EventRewardsDialog::Display(std::move(result));
}

DueReward MakeDueReward(const EventInstance& event) {
    return ToDueReward<EventResult>(
        {.event = event,
         .icon = "Art/Icons/Trophy",
         .name = Loc::alize(game::Events, event.Presentation.FullNameKey),
         .claim = [event] { return event.Type == EventType::League ? ClaimTourney(event) : ClaimEventPrize(event); },
         .show = &ShowTourneyEnd});
}

std::vector<DueReward> FindEndedRankings() {
    std::vector<DueReward> due;
    if (Feature::IsUnlocked(KnownETs::FeatureEvents))
        for (const EventInstance& event : FindUnclaimedEvents()) due.push_back(MakeDueReward(event));
    return due;
}

/// Returns the name of the flag that marks the tourney's announcement as seen. The announcements before and after the
/// tourney's start have separate flags.
std::string SeenFlag(const EventInstance& event) {
    return std::string("Seen_WeekendPointsTourneyStartDialog_") + (event.HasStarted() ? "Started" : "Upcoming");
}

} // namespace

void WeekendPointsTourneyManager::Init() {
    MatchHooks::TurnTaken.Add(*this, [this](const TurnSummary& turn) {
        if (turn.Match.IsClassicMatch() && turn.IsCounted) TryScore(turn.Points);
    });
}

bool WeekendPointsTourneyManager::IsUnlocked() { return Feature::IsUnlocked(KnownETs::FeatureWeekendPointsTourney); }

std::optional<EventInstance> WeekendPointsTourneyManager::FindRegisteredEvent() const {
    for (const EventInstance* event : Tourneys())
        if (CanBeJoined(*event) && EventService().HasRegistered(event->UniqueId)) return *event;
    return std::nullopt;
}

std::optional<EventInstance> WeekendPointsTourneyManager::RegisterForEvent() const {
    if (auto event = FindRegisteredEvent()) return event;
    for (const EventInstance* event : Tourneys())
        if (CanBeJoined(*event)) {
            EventService().AddPoints(*event, 0); // adding 0 points joins the tourney
            return *event;
        }
    return std::nullopt;
}

bool WeekendPointsTourneyManager::TryScore(int points) const {
    const auto event = points > 0 ? RegisterForEvent() : std::nullopt;
    if (!event || !event->HasStarted()) return false;
    EventService().AddPoints(*event, BoosterEndTime() ? 2 * points : points);
    return true;
}

Run WeekendPointsTourneyManager::CurrentRun() {
    const auto& tourney = ServiceLocator::WeekendPointsTourney;
    const auto event = tourney ? tourney->FindRegisteredEvent() : std::nullopt;
    return event ? Run{event->UniqueId} : Run();
}

std::optional<platform::Time> WeekendPointsTourneyManager::BoosterEndTime() {
    const auto boosterEnd = game::TryGetTimerDateTime(GameState::Player->record, TourneyBoosterTimer);
    return boosterEnd && *boosterEnd > GameTime::Now() ? boosterEnd : std::nullopt;
}

std::string WeekendPointsTourneyManager::GetTourneyLeagueId(const EventInstance& event) {
    for (const char* id : {"pro", "genius", "champion"})
        if (event.TemplateName.starts_with(std::string("qb_wpt_") + id)) return id;
    return "";
}

bool WeekendPointsTourneyManager::HasSeenStart(const EventInstance& event) const {
    return game::GetFlag(GameState::Player->record, SeenFlag(event), -1) == int(event.UniqueId);
}

Task<void> WeekendPointsTourneyManager::ShowStart(EventInstance event) {
    co_await WeekendPointsTourneyStartDialog::Display(event);
    // Calls SeenFlag only after the dialog was closed. If the tourney has started by then, the announcement of its
    // start counts as seen, and does not open as well.
    co_await Enqueue(game::CreateSetFlagCommand(SeenFlag(event), int(event.UniqueId)));
}

Task<bool> WeekendPointsTourneyManager::ShowStartIfNew() {
    const auto event = RegisterForEvent();
    if (!event || HasSeenStart(*event)) co_return false;
    co_await ShowStart(*event);
    co_return true;
}

Task<void> WeekendPointsTourneyManager::Open(EventInstance event) {
    if (!event.HasEnded()) {
        RegisterForEvent(); // joins the tourney if the player has not done so
        const bool hasSeen = HasSeenStart(event);
        if (!hasSeen || !event.HasStarted()) co_await ShowStart(event);
    }
    if (event.HasEnded())
        co_await OpenEnded(event);
    else if (BaseScene* scene = event.HasStarted() ? ServiceLocator::UI->ActiveScene() : nullptr)
        co_await scene->BeginShowScreenAsync("WeekendPointsTourneyView");
}

Task<void> WeekendPointsTourneyManager::OpenEnded(EventInstance event) {
    const bool isClaimed = Contains(GameState::Player->record.claimed_event_rewards(), event.UniqueId);
    if (!isClaimed && EventService().HasRegistered(event.UniqueId) && co_await MakeDueReward(event).openOwnDialog())
        co_return;
    co_await ShowTourneyOver({.Event = std::move(event)});
}

void RegisterWeekendTourney(Features& features) {
    features.SocialManager(ServiceLocator::WeekendPointsTourney);
    features.Widget<LeagueEventBar>();
    features.Layout<LeagueEventDetailsDialog>("UI/Events/LeagueEventDetailsDialog");
    features.Layout<WeekendPointsTourneyStartDialog>("UI/Dialogs/WeekendPointsTourneyStartDialog");
    features.Layout<EventRewardsDialog>("UI/Dialogs/WeekendPointsTourneyOverDialog");
    EventOpeners[EventType::League] = [](EventInstance event) {
        return ServiceLocator::WeekendPointsTourney->Open(std::move(event));
    };

    const auto findTourney = [] {
        return ServiceLocator::WeekendPointsTourney ? ServiceLocator::WeekendPointsTourney->FindRegisteredEvent()
                                                    : std::nullopt;
    };
    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<WeekendPointsTourneyView>("WeekendPointsTourneyView", "UI/Events/WeekendPointsTourneyView");
    home.AddEntry<WeekendPointsTourneyCarouselItem>(HomeCard::WeekendTourney,
                                                    "UI/Carousel/WeekendPointsTourneyCarouselItem",
                                                    [findTourney] { return findTourney().has_value(); });
    HomeCards::Get().SetRank(HomeCard::WeekendTourney, [] { return HomeCards::DailyGame; });
    AddDueRewards(HomePrompt::WeekendTourneyReward, &FindEndedRankings);
    home.AddPrompt(HomePrompt::EventBegins, [](HomeArrival) -> Task<bool> {
        if (!ServiceLocator::WeekendPointsTourney) co_return false;
        co_return co_await ServiceLocator::WeekendPointsTourney->ShowStartIfNew();
    });
    home.AddDestination(KnownETs::FeatureWeekendPointsTourney, [findTourney](const std::string&) {
        if (const auto event = findTourney()) WrapErrors(ServiceLocator::WeekendPointsTourney->Open(*event));
    });
    LocalNotifManager::Get().Add(
        {"weekend_tourney", "", [](const ScheduleReminder& schedule) {
             for (const EventInstance* event : Tourneys())
                 if (!event->HasStarted())
                     return schedule(event->StartsOn, "", Loc::alize(game::Notifications, "weekend_tourney_started"));
         }});
}

} // namespace client
