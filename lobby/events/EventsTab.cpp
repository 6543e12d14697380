#include "lobby/events/EventsTab.h"

#include "analytics/Stats.h"
#include "lobby/events/EventsNewFeatureDialog.h"
#include "platform/scene/Description.h"
#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabButton.h"

namespace client {

void EventsTabContent::Describe(platform::Description& d) {
    BaseHomeTabContent::Describe(d);
    d.Bind<&EventsTabContent::Events>();
}

void EventsTabContent::Display(const std::string& source) {
    Stats::Count(StatsAction::view_events_tab);
    BaseHomeTabContent::Display(source);
    EventsNewFeatureDialog::SetSeen();
    if (!std::exchange(isFilled, true)) Events->Init([] { return HomeEntries::Get().Wanted<EventsCard>(); });
}

void EventsTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &EventsTabBadge::Render);
    Render();
}

void EventsTabBadge::Render() {
    const HomeEntries& home = HomeEntries::Get();
    node->Get<TabButton>()->SetBadge(home.HasBadge(HomeBadge::NewEvent), home.CountBadges(HomeBadge::WaitingEvent));
}

void RegisterEvents(Features& features) {
    features.Widget<EventsTabBadge>();
    features.Widget<EventsTabContent>();
    features.Layout<EventsNewFeatureDialog>("UI/Solo/EventsNewFeatureDialog");
    HomeEntries::Get().Show<TabButton>(HomeTab::Events, "UI/Lobby/Tabs/Events",
                                       [] { return !HomeEntries::Get().Wanted<EventsCard>().empty(); });
}

} // namespace client
