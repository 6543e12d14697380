#include "lobby/events/EventsTab.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "lobby/events/EventsNewFeatureDialog.h"
#include "platform/scene/Description.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabButton.h"

namespace client {

namespace {

/// Flag that stores how many events were new when the player last opened the events page. The tab shows a badge only if
/// more events are new now.
constexpr const char* seenCountFlag = "events_tab_new_seen";

int CountNewEvents() { return HomeEntries::Get().CountBadges(HomeBadge::NewEvent); }
void SaveSeenCount(int count) { WrapErrors(Enqueue(game::CreateSetFlagCommand(seenCountFlag, count))); }

} // namespace

void EventsTabContent::Describe(platform::Description& d) {
    BaseHomeTabContent::Describe(d);
    d.Bind<&EventsTabContent::Events>();
}

void EventsTabContent::Display(const std::string& source) {
    Stats::Count(StatsAction::view_events_tab);
    BaseHomeTabContent::Display(source);
    EventsNewFeatureDialog::SetSeen();
    SaveSeenCount(CountNewEvents());
    if (!std::exchange(isFilled, true)) Events->Init([] { return HomeEntries::Get().FindAllVisible<EventsCard>(); });
}

void EventsTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &EventsTabBadge::Render);
    Render();
}

void EventsTabBadge::Render() {
    if (!GameState::Player) return;
    const int count = CountNewEvents(), seenCount = game::GetFlag(GameState::Player->record, seenCountFlag, 0);
    // Lowers the stored number when there are fewer new events. Otherwise the badge would not show the next new event.
    if (count < seenCount) SaveSeenCount(count);
    node->Get<TabButton>()->SetBadge(count > seenCount, HomeEntries::Get().CountBadges(HomeBadge::ClaimableEvent));
}

void RegisterEvents(Features& features) {
    features.Widget<EventsTabBadge>();
    features.Widget<EventsTabContent>();
    features.Layout<EventsNewFeatureDialog>("UI/Solo/EventsNewFeatureDialog");
    HomeEntries::Get().AddEntry<TabButton>(HomeTab::Events, "UI/Lobby/Tabs/Events",
                                           [] { return !HomeEntries::Get().FindAllVisible<EventsCard>().empty(); });
}

} // namespace client
