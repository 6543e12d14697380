// Measures a turn that counts in ten events at once, and parsing the events that the service sends at start-up.
#include "bench/RunningGame.h"
#include "match/rules/MatchHooks.h"
#include "modes/events/GameEventManager.h"
#include "modes/events/TurnEvents.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// Returns a response of the service with running events, and with leaderboards of 30 players.
json::object MakeEventResponse(int events, int leaderboards) {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    const std::string rules = R"({"EventActions": [{"ActionType": "BigScore", "Requirements": [{"requirementType":
        "DictionaryCheckRequirement", "checkSubject": "turn_score", "checkType": "GreaterThan", "checkAmount": 9}]},
        {"ActionType": "PlayWord"}]})";
    json::array catalog, rankings, states;
    for (int id = 1; id <= events; ++id) {
        const json::object grant{
            {"grantType", "ResourceGrant"}, {"grantSubjectId", "e_resource_coin"}, {"grantAmount", 5}};
        json::array tiers;
        for (int points : {1000, 2000, 3000})
            tiers.push_back({{"ThresholdType", 0},
                             {"StartThreshold", points},
                             {"EndThreshold", points},
                             {"Rewards", {{"Grants", json::array{grant}}}}});
        catalog.push_back({{"UniqueId", id},
                           {"StartsOn", now - 100},
                           {"EndsOn", now + 100'000},
                           {"TemplateName", "week"},
                           {"Configuration",
                            {{"Registration", {{"Ruleset", rules}}},
                             {"Scope", {{id == 1 ? "Solo" : "Global", json::object()}}},
                             {"Scoring", {{"PrimaryScoreName", "points"}, {"Ruleset", rules}}},
                             {"Presentation", {{"FullNameKey", "event_long_words"}}},
                             {"RewardStructure", {{"Tiers", tiers}}}}}});
        states.push_back({{"EventId", id}, {"Scores", {{"points", 1}}}});
    }
    for (int id = 1; id <= leaderboards; ++id) {
        json::array scores;
        for (int place = 0; place < 30; ++place) scores.push_back({{"PlayerId", 100 + place}, {"Score", 300 - place}});
        rankings.push_back({{"EventId", id}, {"Scores", std::move(scores)}});
    }
    return {{"EventInit",
             {{"Catalog", {{"ActiveEvents", std::move(catalog)}}},
              {"MyEventState", {{"Registered", true}, {"ActiveEventState", std::move(states)}}},
              {"Leaderboards", std::move(rankings)}}}};
}

struct EventFixture : PlayerFixture {
    EventFixture() {
        ServiceLocator::Social = std::make_shared<SocialManager>();
        ServiceLocator::Social->OpenOutbox(folder.Path() / "Letters.json");
        ServiceLocator::Social->Events = std::make_shared<EventManager>();
        ServiceLocator::Events = std::make_shared<GameEventManager>();
        game::IncTurnsCompletedForFeatures(*GameState::Player, 1000);
    }
    ~EventFixture() {
        ServiceLocator::Events = nullptr;
        ServiceLocator::Social = nullptr;
    }
    const TempFolder folder;
};

void CountTurnInTenEvents(benchmark::State& state) {
    EventFixture fixture;
    ServiceLocator::Social->Events->Init(MakeEventResponse(10, 10));
    ListenToTurns();
    TurnSummary turn{.Points = 25, .IsPerfect = true};
    for (const char* word : {"kitchen", "garden", "tea", "chair"}) turn.Words.emplace_back().set_answer(word);
    for (auto _ : state) MatchHooks::TurnTaken(turn);
}
BENCHMARK(CountTurnInTenEvents)->Unit(benchmark::kMicrosecond);

void ParseEvents(benchmark::State& state) {
    EventFixture fixture;
    const json::object response = MakeEventResponse(60, 20);
    for (auto _ : state) {
        const auto events = std::make_shared<EventManager>();
        events->Init(response);
        if (events->Catalog().size() != 60) state.SkipWithError("some events are missing");
    }
}
BENCHMARK(ParseEvents)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace client
