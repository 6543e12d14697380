#include "modes/events/EventButtons.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "modes/events/EventDialog.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

/// Returns the event's sort rank in the row of buttons, where the lowest comes first; nullopt if the event has no
/// button.
std::optional<int> ButtonRankOf(const EventInstance& event) {
    if (event.Presentation.HudIconPrefab.empty()) return std::nullopt;
    const EventGoals goals = GoalsOf(event);
    if (goals.HasReward()) return 0;
    if (!event.HasStarted()) return 4;
    if (event.HasEnded()) return goals.Tiers.empty() && event.HasRecentlyEnded() ? std::optional(3) : std::nullopt;
    return goals.Tiers.empty() || !goals.AreAllClaimed() ? 1 : 2;
}

std::vector<const EventInstance*> EventsForHome() {
    if (!ServiceLocator::Events) return {};
    std::vector<std::pair<int, const EventInstance*>> rankedEvents;
    for (const EventInstance* event : ServiceLocator::Events->FindEligibleEvents())
        if (const auto order = ButtonRankOf(*event)) rankedEvents.emplace_back(*order, event);
    // Within a rank, events that have ended come first, beginning with the latest. The others follow in the order of
    // their ends.
    std::ranges::stable_sort(rankedEvents, {}, [](const auto& rankedEvent) {
        const auto& [order, event] = rankedEvent;
        const auto end = event->EndsOn.time_since_epoch();
        return std::pair(order, event->HasEnded() ? -end : end);
    });
    std::vector<const EventInstance*> events;
    // Skips a future run of a recurring event while another run of the event is in progress.
    for (const auto& [order, event] : rankedEvents) {
        const auto isCurrentRun = [&, next = event](const EventInstance* other) {
            return other->TemplateName == next->TemplateName && other->HasStarted() && !other->HasEnded();
        };
        if (event->HasStarted() || std::ranges::none_of(events, isCurrentRun)) events.push_back(event);
    }
    return events;
}

} // namespace

void EventHUDButton::Describe(platform::Description& d) {
    d.Bind<&EventHUDButton::stateSwitch, &EventHUDButton::OnClick>();
    d.Optional<&EventHUDButton::EventNameLabel, &EventHUDButton::PositionNameLabel, &EventHUDButton::PositionContainer,
               &EventHUDButton::RulesLabel, &EventHUDButton::Icon, &EventHUDButton::TimeRemainingLabel,
               &EventHUDButton::progressBar>();
}

void EventHUDButton::Init(const EventInstance& shownEvent) {
    // Skips the update if nothing has changed, since the home screen calls this twice a second.
    if (event == shownEvent) return;
    event = shownEvent;
    shownState.clear();
    SafeSetSprite(Icon, event.Presentation.ScoreIconPrefab);
    Render();
}

void EventHUDButton::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (event.UniqueId == 0 || now < nextUpdate) return;
    nextUpdate = now + platform::Seconds(.5);
    Render();
}

void EventHUDButton::Render() {
    const EventManager& service = *ServiceLocator::Social->Events;
    const EventGoals goals = GoalsOf(event);
    const std::string state = goals.HasReward()                               ? "claimable"
                              : !event.HasStarted()                           ? "soon"
                              : !goals.Tiers.empty() && goals.AreAllClaimed() ? "completed"
                              : event.HasEnded()                              ? "over"
                                                                              : "active";
    if (std::exchange(shownState, state) != state) {
        stateSwitch->SetState(state);
        const std::string name = Loc::alize(game::Events, event.Presentation.ShortNameKey);
        // After a ranking has ended, adds the word "ranking" to its name. Otherwise, players could think that the game
        // mode itself has ended.
        const bool isRanking = state == "over" && goals.Tiers.empty();
        SafeSetText(EventNameLabel, isRanking ? Loc::alize("event_ranking", {{"name", name}}) : name);
        if (TimeRemainingLabel && (state == "soon" || state == "active"))
            TimeRemainingLabel->Show({.End = state == "soon" ? event.StartsOn : event.EndsOn,
                                      .TextKey = state == "soon" ? "event_in" : "",
                                      .Format = &TimeLeftLabel::TwoParts,
                                      .AtEnd = TimeLeftLabel::EndText::Nothing});
    }
    if (progressBar) progressBar->node->SetActive(!goals.Tiers.empty() && event.HasStarted());
    if (progressBar && !goals.Tiers.empty())
        progressBar->Setup(std::min(service.GetScore(event), goals.ShownPoints()), goals.ShownPoints());
    const auto place = goals.Tiers.empty() && event.HasStarted() ? service.GetKnownPlace(event) : std::nullopt;
    SafeSetActive(PositionContainer, place.has_value());
    if (place) SafeSetText(PositionNameLabel, FormatRank(*place));
    // After the end, the label thanks those who took part in the ranking.
    SafeSetActive(RulesLabel, !event.HasEnded() || (goals.Tiers.empty() && service.HasRegistered(event.UniqueId)));
    SafeSetText(RulesLabel, game::Events, event.HasEnded() ? "event_endbody" : event.Presentation.ShortRulesKey,
                {{"tournamentName", Loc::alize(game::Events, event.Presentation.FullNameKey)},
                 {"threshold", std::to_string(goals.ShownPoints())}});
}

void EventHUDButton::OnClick() { WrapErrors(OpenEvent(event)); }

void SimpleEventHUD::Describe(platform::Description& d) {
    d.Optional<&SimpleEventHUD::MaxEvents, &SimpleEventHUD::ShowsAllRunningEvents, &SimpleEventHUD::ButtonLayout>();
}

bool SimpleEventHUD::AnyEventsToDisplay() { return !EventsForHome().empty(); }

void SimpleEventHUD::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &SimpleEventHUD::Render);
    Render();
}

void SimpleEventHUD::Render() {
    auto events = EventsForHome();
    const auto ignoresLimit = [this](const EventInstance& event) {
        return ShowsAllRunningEvents && event.HasStarted() && !event.HasEnded();
    };
    while (events.size() > size_t(MaxEvents) && !ignoresLimit(*events.back())) events.pop_back();
    for (const auto& [id, button] : renderedButtons)
        if (button && std::ranges::find(events, id, &EventInstance::UniqueId) == events.end()) button->SetActive(false);
    for (const EventInstance* event : events) {
        const auto [entry, isNew] = renderedButtons.try_emplace(event->UniqueId);
        if (isNew) {
            const std::string& layout = ButtonLayout.empty() ? event->Presentation.HudIconPrefab : ButtonLayout;
            platform::Node* buttonNode = platform::Assets::Get().Create(layout, node.Get());
            if (buttonNode) buttonNode->SetName(event->TemplateName); // scripts and tests find the button by this name
            entry->second = buttonNode;
        }
        if (!entry->second) continue; // the layout does not exist; the error is already logged
        // Updates the button, since the event's data may have changed.
        if (auto* button = entry->second->Get<EventHUDButton>()) button->Init(*event);
        entry->second->SetActive(true);
        entry->second->SetAsLastSibling();
    }
}

void ComingSoonEventView::Describe(platform::Description& d) { d.Bind<&ComingSoonEventView::UnlockText>(); }

void ComingSoonEventView::Render(bool isVisible, int featureEtid, const std::string& name) {
    node->SetActive(isVisible);
    if (!isVisible) return;
    const auto* feature = ET::Find<game::FeatureComponent>(featureEtid);
    const int turns = feature ? feature->feature_unlock_config().turns_unlock() -
                                    game::GetTurnsCompletedForFeatures(GameState::Player->record)
                              : 0;
    SafeSetText(UnlockText, game::General, "event_opens",
                {{"name", name}, {"turns", std::to_string(std::max(1, turns))}});
}

void SimpleEventCarouselItem::Describe(platform::Description& d) { d.Bind<&SimpleEventCarouselItem::ComingSoon>(); }

void SimpleEventCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &SimpleEventCarouselItem::Render);
    Render();
}

void SimpleEventCarouselItem::Render() {
    const bool isShown = SimpleEventHUD::AnyEventsToDisplay();
    node->SetActive(isShown);
    if (!isShown) return;
    if (!Feature::IsUnlocked(game::KnownETs::FeatureEventsSolo))
        ComingSoon->Render(true, game::KnownETs::FeatureEventsSolo, Loc::alize("events_solo_title"));
    else
        ComingSoon->Render(!Feature::IsUnlocked(game::KnownETs::FeatureWeekendPointsTourney),
                           game::KnownETs::FeatureWeekendPointsTourney, Loc::alize(game::Events, "event_tourney"));
}

} // namespace client
