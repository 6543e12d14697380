#include "lobby/events/EventsTab.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "lobby/home/HomeStrip.h"
#include "lobby/HomeEntries.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/tabs/TabButton.h"

namespace client {

namespace {

constexpr const char *seenFlag = "has_seen_events_new_feature", *tabName = "EVENTS";

bool HasEvents() { return !HomeEntries::Get().Wanted<EventsCard>().empty(); }
bool HasSeen() { return game::CheckFlag(GameState::Player->record, seenFlag); }

} // namespace

EventsBadge EventsBadges::Sum() const {
    EventsBadge sum;
    for (const auto& feature : features) {
        const auto badge = feature();
        sum.isNew |= badge.isNew;
        sum.count += badge.count;
    }
    return sum;
}

void EventsTabButton::OnEnabled() { Render(); }
void EventsTabButton::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, [this] { Render(); });
}
void EventsTabButton::Render() {
    auto* tab = node->Get<TabButton>();
    if (!tab || !GameState::Player) return;
    const auto badge = EventsBadges::Get().Sum();
    tab->SetBadge(badge.isNew, badge.count);
}

void EventsTabContent::Describe(platform::Description& d) {
    BaseHomeTabContent::Describe(d);
    d.Bind<&EventsTabContent::Cards>();
}

void EventsTabContent::Display(const std::string& source) {
    BaseHomeTabContent::Display(source);
    Stats::Count(StatsAction::view_events_tab);
    if (!std::exchange(isInitialized, true)) Cards->Init([] { return HomeEntries::Get().Wanted<EventsCard>(); });
    EventsNewFeatureDialog::SetSeen();
}

bool EventsNewFeatureDialog::ShouldDisplay() { return HasEvents() && !HasSeen(); }
void EventsNewFeatureDialog::SetSeen() {
    if (!HasSeen()) WrapErrors(Enqueue(game::CreateSetFlagCommand(seenFlag, 1)));
}

platform::Task<void> EventsNewFeatureDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Events/EventsNewFeatureDialog";
    if (!HasSeen()) Stats::Count(StatsAction::events_welcome_pop_up);
    SetSeen();
    co_await ShowForAnswer(std::move(parameters));
    HomeEntries::Get().tabIsWanted(tabName, "popup");
}

void EventsNewFeatureDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&EventsNewFeatureDialog::OnConfirmClicked>();
}

void RegisterEventsTab(Features& features) {
    features.Widget<EventsTabButton>();
    features.Layout<EventsTabContent>("UI/Events/EventsPage");
    features.Layout<EventsNewFeatureDialog>("UI/Events/EventsNewFeatureDialog");
    HomeEntries::Get().Show<TabButton>(HomeTab::Events, "UI/Events/EventsTab", &HasEvents);
}

} // namespace client
