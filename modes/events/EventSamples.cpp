#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/practice/PracticeStarter.h"
#include "modes/events/EventDialog.h"
#include "modes/tourney/LeagueEvent.h"
#include "modes/tourney/TourneyScreens.h"
#include "social/ranking/Leaderboards.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

game::Grant Coins(int amount) { return game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, amount); }

void AddSomeTurns(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 44); }
void AddManyTurns(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 200); }

auto InDialog(const char* layout, const char* name, int hours, int score) {
    return [=] { return EventDialog::Display(StartSampleEvent(name, hours, score), layout); };
}

Task<void> OpenTourney() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    StartSampleEvent("qb_wpt_genius", 20, 369);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("WeekendPointsTourneyView");
}

/// Shows the draft event's ladder with two bosses beaten.
Task<void> OpenDraft() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    const EventInstance event = StartSampleEvent("stakes_week", 20, 0, {{"Solo", {{"Ruleset", "DuelsJourneyDraft"}}}});
    game::DraftEventState& state = (*GameState::Player->record.mutable_draft_states())[event.UniqueId];
    state.set_threshold_achieved(2);
    state.set_lives_remaining(1);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("DraftEventView");
}

Task<void> OpenHome(const char* event, int hours, int score) {
    StartSampleEvent(event, hours, score);
    co_await PracticeStarter::Begin("Easy", "sample");
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    for (int dialog = 0; dialog < 5; ++dialog) { // closes dialogs, which would cover the page
        co_await platform::Wait(std::chrono::seconds(1));
        if (ServiceLocator::UI->IsDialogOpen()) ServiceLocator::UI->OnEscapePressed();
    }
}

Task<void> OpenEventsPage(const char* event, int hours, int score) {
    co_await OpenHome(event, hours, score);
    HomeEntries::Get().tabRequested("EVENTS", "");
    co_await platform::Wait(std::chrono::seconds(1));
}

const Samples eventSamples(
    "modes/events",
    {
        {"DraftEventView", &OpenDraft, &AddManyTurns},
        {"Page", [] { return OpenEventsPage("long_words", 30, 2); }, &AddSomeTurns},
        {"Page-soon", [] { return OpenEventsPage("stakes_week", -5, 0); }, &AddSomeTurns},
        {"Page-over", [] { return OpenEventsPage("survivor", 60, 369); }, &AddManyTurns},
        {"SoloEventDetailsDialog", InDialog("UI/Events/SoloEventDetailsDialog", "long_words", 5, 2)},
        {"SoloEventDetailsDialog-reached", InDialog("UI/Events/SoloEventDetailsDialog", "long_words", 5, 12)},
        {"EventDetailsDialog", InDialog("UI/Events/EventDetailsDialog", "stakes_week", 5, 369)},
        {"EventNotRegisteredDialog", InDialog("UI/Events/EventNotRegisteredDialog", "stakes_week", 5, 0)},
        {"EventTutorialDialog", InDialog("UI/Events/EventTutorialDialog", "stakes_week", -5, 0)},
        {"EventRewardsDialog",
         [] { return EventRewardsDialog::Display({StartSampleEvent("stakes_week", 60, 403), 2, {Coins(25)}, true}); }},
        {"Home", [] { return OpenHome("long_words", 30, 2); }, &AddSomeTurns},
        {"Home-over", [] { return OpenHome("survivor", 60, 369); }, &AddManyTurns},
        {"Home-ranking", [] { return OpenHome("stakes_week", 30, 369); }, &AddSomeTurns},
        {"Home-soon", [] { return OpenHome("stakes_week", -5, 0); }, &AddSomeTurns},
        {"Home-reached", [] { return OpenHome("long_words", 30, 12); }, &AddSomeTurns},
        {"LeaderboardDialog",
         [] { return LeaderboardDialog::Display("event", StartSampleEvent("stakes_week", 5, 369)); }},
        {"WeekendPointsTourneyStartDialog",
         [] { return WeekendPointsTourneyStartDialog::Display(StartSampleEvent("qb_wpt_genius", 2, 0)); }},
        {"LeagueEventDetailsDialog",
         [] { return LeagueEventDetailsDialog::Display(StartSampleEvent("qb_wpt_genius", 20, 369)); }},
        {"WeekendPointsTourneyView", &OpenTourney, &AddManyTurns},
        {"WeekendPointsTourneyOverDialog",
         [] { return ShowTourneyOver({StartSampleEvent("qb_wpt_genius", 60, 369), 4, {Coins(10)}, true}); }},
        {"WeekendPointsTourneyOverDialog-nothing",
         [] { return ShowTourneyOver({StartSampleEvent("qb_wpt_genius", 60, 233), 12, {}, true}); }},
    });

} // namespace
} // namespace client
