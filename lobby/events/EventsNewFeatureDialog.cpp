#include "lobby/events/EventsNewFeatureDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {
constexpr const char* seenFlag = "has_seen_events_new_feature";
bool HasSeen() { return game::CheckFlag(*GameState::Player, seenFlag); }
} // namespace

bool EventsNewFeatureDialog::ShouldDisplay() {
    return !HomeEntries::Get().FindAllVisible<EventsCard>().empty() && !HasSeen();
}

void EventsNewFeatureDialog::SetSeen() {
    if (!HasSeen()) WrapErrors(Enqueue(game::CreateSetFlagCommand(seenFlag, 1)));
}

platform::Task<void> EventsNewFeatureDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Solo/EventsNewFeatureDialog";
    if (!HasSeen()) Stats::Count(StatsAction::events_welcome_pop_up);
    SetSeen();
    co_await ShowForAnswer(std::move(parameters));
    HomeEntries::Get().tabRequested("EVENTS", "popup");
}

void EventsNewFeatureDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&EventsNewFeatureDialog::OnConfirmClicked>();
}

} // namespace client
