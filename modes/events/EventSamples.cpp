#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/practice/PracticeStarter.h"
#include "modes/events/EventDialog.h"
#include "modes/tourney/LeagueEvent.h"
#include "modes/tourney/TourneyScreens.h"
#include "social/ranking/Leaderboards.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/GrantsJson.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

json::object CoinsAsTold(int amount) {
    return {{"grantType", "ResourceGrant"}, {"grantSubjectId", "e_resource_coin"}, {"grantAmount", amount}};
}
game::Grant Coins(int amount) { return *game::ParseGrant(CoinsAsTold(amount), *GameState::Player); }

EventInstance MakeEvent(const std::string& key, std::string_view scope, int hours, int score) {
    const auto tier = [](int from, int to, int coins) {
        return json::object{{"ThresholdType", 0},
                            {"StartThreshold", from},
                            {"EndThreshold", to},
                            {"Rewards", {{"Grants", json::array{CoinsAsTold(coins)}}}}};
    };
    const auto type = std::ranges::find(eventTypes, scope, &EventTypeRules::Name);
    const bool hasGoals = type != eventTypes.end() && type->Prizes == PrizesFor::Goals;
    const json::object kind = scope == "Draft" ? json::object{{"Solo", {{"Ruleset", "DuelsJourneyDraft"}}}}
                              : scope == "Solo" || scope == "League" ? json::object{{scope, json::object()}}
                                                                     : json::object{{"Global", {{"Type", scope}}}};
    const json::array tiers = hasGoals ? json::array{tier(5, 5, 1), tier(15, 15, 2), tier(35, 35, 4)}
                                       : json::array{tier(0, 0, 50), tier(1, 2, 25), tier(3, 9, 10)};
    return RunSampleEvent(
        "qb_wpt_genius",
        {{"Registration", {{"Ruleset", "{}"}}},
         {"Scope", kind},
         {"Scoring", {{"PrimaryScoreName", "points"}}},
         {"Presentation",
          {{"FullNameKey", key},
           {"ShortNameKey", key + "_short"},
           {"RulesShortKey", key + "_rules"},
           {"ScoreIconPrefab", hasGoals ? "Art/Icons/LongWord" : "Art/Events/StakesWeek"},
           {"SplashPrefab", hasGoals ? "Art/Events/LongWords" : "Art/Events/StakesWeek"},
           {"HudIconPrefab", hasGoals ? "UI/Events/SoloEventHUDButton" : "UI/Events/EventHUDButton"}}},
         {"RewardStructure", {{"Tiers", tiers}}}},
        hours, score);
}

void HasPlayedForDays(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 44); }
void HasPlayedLong(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 200); }

auto InDialog(const char* layout, const char* key, const char* scope, int hours, int score) {
    return [=] { return EventDialog::Display(MakeEvent(key, scope, hours, score), layout); };
}

Task<void> OpenTourney() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    MakeEvent("event_tourney", "League", 20, 369);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("WeekendPointsTourneyView");
}

/// Two bosses are beaten, and the third waits.
Task<void> OpenDraft() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    const EventInstance event = MakeEvent("event_stakes_week", "Draft", 20, 0);
    game::DraftEventState& state = (*GameState::Player->record.mutable_draft_states())[event.UniqueId];
    state.set_threshold_achieved(2);
    state.set_lives_remaining(1);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("DraftEventView");
}

/// One is reached, one runs.
Task<void> OpenHome(int score) {
    MakeEvent("event_long_words", "Solo", 30, score);
    co_await PracticeStarter::Begin("Easy", "sample");
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    for (int news = 0; news < 5; ++news) { // which would lie over it
        co_await platform::Wait(std::chrono::seconds(1));
        if (ServiceLocator::UI->IsDialogOpen()) ServiceLocator::UI->OnEscapePressed();
    }
}

Task<void> OpenEventsPage() {
    co_await OpenHome(2);
    HomeEntries::Get().tabIsWanted("EVENTS", "");
    co_await platform::Wait(std::chrono::seconds(1));
}

const Samples eventSamples(
    "modes/events",
    {
        {"DraftEventView", &OpenDraft, &HasPlayedLong},
        {"Page", &OpenEventsPage, &HasPlayedForDays},
        {"SoloEventDetailsDialog", InDialog("UI/Events/SoloEventDetailsDialog", "event_long_words", "Solo", 5, 2)},
        {"SoloEventDetailsDialog-reached",
         InDialog("UI/Events/SoloEventDetailsDialog", "event_long_words", "Solo", 5, 12)},
        {"EventDetailsDialog", InDialog("UI/Events/EventDetailsDialog", "event_stakes_week", "Global", 5, 369)},
        {"EventNotRegisteredDialog",
         InDialog("UI/Events/EventNotRegisteredDialog", "event_stakes_week", "Global", 5, 0)},
        {"EventTutorialDialog", InDialog("UI/Events/EventTutorialDialog", "event_stakes_week", "Global", -5, 0)},
        {"EventRewardsDialog",
         [] {
             return EventRewardsDialog::Display(
                 {MakeEvent("event_stakes_week", "Global", 40, 403), 2, {Coins(25)}, true});
         }},
        {"Home", [] { return OpenHome(2); }, &HasPlayedForDays},
        {"Home-reached", [] { return OpenHome(12); }, &HasPlayedForDays},
        {"LeaderboardDialog",
         [] { return LeaderboardDialog::Display("event", MakeEvent("event_stakes_week", "Global", 5, 369)); }},
        {"WeekendPointsTourneyStartDialog",
         [] { return WeekendPointsTourneyStartDialog::Display(MakeEvent("event_tourney", "League", 2, 0)); }},
        {"LeagueEventDetailsDialog",
         [] { return LeagueEventDetailsDialog::Display(MakeEvent("event_tourney", "League", 20, 369)); }},
        {"WeekendPointsTourneyView", &OpenTourney, &HasPlayedLong},
        {"WeekendPointsTourneyOverDialog",
         [] { return ShowTourneyOver({MakeEvent("event_tourney", "League", 40, 369), 4, {Coins(10)}, true}); }},
        {"WeekendPointsTourneyOverDialog-nothing",
         [] { return ShowTourneyOver({MakeEvent("event_tourney", "League", 40, 233), 12, {}, true}); }},
    });

} // namespace
} // namespace client
