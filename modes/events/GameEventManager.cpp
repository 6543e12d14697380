#include "modes/events/GameEventManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "modes/events/EventButtons.h"
#include "modes/events/EventDialog.h"
#include "modes/events/EventHUDScore.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/TurnEvents.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "social/ranking/Leaderboards.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace KnownETs = game::KnownETs;

namespace {

/// Returns how many of the event's `actions` have this type and accept these values.
int CountMatchingActions(const std::vector<EventAction>& actions, const std::string& type,
                         const GameEventManager::Values& values) {
    return int(std::ranges::count_if(actions, [&](const EventAction& action) {
        return action.ActionType == type &&
               game::CheckRequirements(action.Requirements, game::DictionaryRequirementsValueProvider(values),
                                       GameTime::Now());
    }));
}

bool IsRunning(const EventInstance* event) { return event->HasStarted() && !event->HasEnded(); }

int CountActiveEvents(const std::string& templateName) {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events) return 0;
    return int(std::ranges::count_if(social->Events->Catalog(), [&](const EventInstance& event) {
        return IsRunning(&event) && (templateName.empty() || event.TemplateName == templateName);
    }));
}

platform::Task<bool> ShowReachedGoals(EventInstance event) {
    co_await OpenEvent(std::move(event));
    co_return true;
}

/// Returns the unclaimed rewards for reached event goals. Includes events that have ended.
std::vector<DueReward> FindGoalRewards() {
    std::vector<DueReward> due;
    for (const EventInstance& event : FindEventsWithUnclaimedGoals())
        if (Feature::IsUnlocked(RulesOf(event.Type).Feature))
            due.push_back({event.Presentation.ScoreIconPrefab, Loc::alize(game::Events, event.Presentation.FullNameKey),
                           [event] { return ClaimEventGoals(event); }, [event] { return ShowReachedGoals(event); }});
    return due;
}

} // namespace

std::vector<const EventInstance*> GameEventManager::FindEligibleEvents() const {
    std::vector<const EventInstance*> events;
    const auto& social = ServiceLocator::Social;
    if (!GameState::Player || !social || !social->Events || !Feature::IsUnlocked(KnownETs::FeatureEvents))
        return events;
    const auto hasJoined = [](const EventInstance& event) { return EventService().HasRegistered(event.UniqueId); };
    // A player takes part in only one tourney per weekend, even if the player now meets the requirements of another
    // one.
    const auto hasJoinedAnotherTourney = [&](const EventInstance& event) {
        return event.Type == EventType::League &&
               std::ranges::any_of(EventService().Catalog(), [&](const EventInstance& other) {
                   return other.Type == EventType::League && other.StartsOn == event.StartsOn && hasJoined(other);
               });
    };
    for (const EventInstance& event : EventService().Catalog())
        if (Feature::IsUnlocked(RulesOf(event.Type).Feature) &&
            (hasJoined(event) || (!hasJoinedAnotherTourney(event) &&
                                  game::CheckRequirements(event.Requirements, *GameState::Player, GameTime::Now()))))
            events.push_back(&event);
    return events;
}

std::vector<EventInstance> GameEventManager::GetActiveEvents() const {
    std::vector<EventInstance> events;
    for (const EventInstance* event : FindEligibleEvents())
        if (IsRunning(event)) events.push_back(*event);
    return events;
}

bool GameEventManager::CanLogAction(const EventInstance& event, const std::string& action, const Values& values) const {
    const bool hasJoined = EventService().HasRegistered(event.UniqueId);
    return CountMatchingActions(hasJoined ? event.Scoring : event.Registration, action, values) > 0;
}

bool GameEventManager::LogAction(const std::string& action, const Values& values, int amount) {
    bool isCounted = false;
    for (const EventInstance* event : FindEligibleEvents()) {
        if (!IsRunning(event) || !CanLogAction(*event, action, values)) continue;
        isCounted = true;
        ForceRegisterAndScore(*event, amount * CountMatchingActions(event->Scoring, action, values));
    }
    return isCounted;
}

void GameEventManager::ForceRegisterAndScore(const EventInstance& event, int amount) {
    EventService().AddPoints(event, amount);
}

platform::Task<void> GameEventManager::OnSessionStart(bool) {
    FreezeEventGoals();
    ReportSettledEvents();
    UpdateTopicSubscriptions();
    co_return;
}

/// Subscribes to the push topics of running events that the player has joined, and unsubscribes from those of all other
/// events.
void GameEventManager::UpdateTopicSubscriptions() {
    const auto& pushes = ServiceLocator::Social->PushNotifs;
    if (!pushes || EventService().Catalog().empty()) return;
    constexpr std::string_view topicPrefix = "EventParticipants_";
    std::set<std::string> subscribedTopics;
    for (const EventInstance* event : FindEligibleEvents())
        if (IsRunning(event) && EventService().HasRegistered(event->UniqueId))
            subscribedTopics.insert(
                PushNotificationManager::GetFullTopic(fmt::format("{}{}", topicPrefix, event->UniqueId), true, true));
    for (const std::string& topic : subscribedTopics) WrapErrors(pushes->SubscribeToTopic(topic));
    // Copies the list, since UnsubscribeFromTopic changes the one in the record.
    const auto topicStates = GameState::Player->record.notification_topic_states();
    for (const auto& [topic, state] : topicStates)
        if (topic.contains(topicPrefix) && !subscribedTopics.contains(topic))
            WrapErrors(pushes->UnsubscribeFromTopic(topic));
}

void GameEventManager::Update() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (now < nextUpdate) return;
    nextUpdate = now + platform::Seconds(15);
    if (Feature::IsUnlocked(KnownETs::FeatureEvents)) EventService().RegisterIfRequired();
    FreezeEventGoals(); // fixes the points that the goals of newly begun events require, so that they do not rise
                        // during the event
    UpdateTopicSubscriptions();
    for (const EventInstance* event : FindEligibleEvents()) {
        const bool showsPlace = EventService().HasRegistered(event->UniqueId) &&
                                !event->Presentation.HudIconPrefab.empty() &&
                                RulesOf(event->Type).Prizes == PrizesFor::Places;
        // Loads a missing leaderboard even if the player's place is not shown, since the response also contains the
        // event's current dates.
        const bool lacksLeaderboard = !EventService().HasLeaderboard(*event);
        if (IsRunning(event) && (showsPlace || lacksLeaderboard))
            WrapErrors(EventService().GetLeaderboardForEvent(*event));
    }
}

void RegisterGameEvents(Features& features) {
    game::AddEventPrizeCommands(*features.commands);
    features.SocialManager(ServiceLocator::Events);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::Events, &GameEventManager::Update);
    features.AtSessionStart(ServiceLocator::Events, &GameEventManager::OnSessionStart);
    ListenToTurns();
    game::FeatureHooks::CountActiveEvents = &CountActiveEvents;

    features.Widget<EventSplashImage>();
    features.Widget<EventHUDButton>();
    features.Widget<EventHUDScore>();
    for (const char* layout :
         {"SoloEventDetailsDialog", "EventDetailsDialog", "EventNotRegisteredDialog", "EventTutorialDialog"})
        features.Layout<EventDialog>(fmt::format("UI/Events/{}", layout));
    features.Layout<EventRewardsDialog>("UI/Events/EventRewardsDialog");
    features.Widget<ComingSoonEventView>();
    features.Layout<SimpleEventCarouselItem>("UI/Events/WeekEvents");
    for (const char* layout : {"EventHUDButton", "SoloEventHUDButton", "EventRow"})
        features.Layout<EventHUDButton>(fmt::format("UI/Events/{}", layout));

    LeaderboardView::ShowRules = [](EventInstance event) {
        const std::string layout = event.Presentation.TutorialPrefab;
        return EventDialog::Display(std::move(event), layout.empty() ? "UI/Events/EventTutorialDialog" : layout);
    };

    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<SimpleEventHUD>(HomeShortcut::Events, "UI/Events/SimpleEventHUD",
                                  &SimpleEventHUD::AnyEventsToDisplay);
    AddDueRewards(HomePrompt::SoloEventReward, &FindGoalRewards);
}

EventManager& EventService() { return *ServiceLocator::Social->Events; }

} // namespace client
