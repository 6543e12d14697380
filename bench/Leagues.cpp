// Measures opening the league screen and closing a season, with a local service and without drawing.
#include "backend/ServiceClient.h"
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueHudButton.h"
#include "services/TestService.h"
#include "state/Flags.h"
#include "ui/places/HomeEntries.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

void OpenLeagueScreen(benchmark::State& state) {
    TestService service(SettingsWithCommunity());
    RunningGame game;
    game::IncTurnsCompletedForFeatures(*GameState::Player, 100);
    (*GameState::Player->record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
    ServiceLocator::Leagues->AddPoints(300);
    game.RunUntilIdle();
    double longest = 0;
    bool isFirst = true; // the first opening is excluded, since it also loads the files
    for (auto _ : state) {
        const double start = CpuMilliseconds();
        ShowLeague("bench");
        game.engine->Step();
        const double opening = CpuMilliseconds() - start, frames = LongestFrame(*game.engine, 60);
        if (!std::exchange(isFirst, false)) longest = std::max({longest, opening, frames});
        HomeEntries::Get().tabRequested("HOME", "bench");
        game.RunUntilIdle();
    }
    state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(OpenLeagueScreen)->Unit(benchmark::kMillisecond)->Iterations(30);

/// Measures the request with which the service closes a season for one group of players.
void CloseSeason(benchmark::State& state) {
    backend::Settings settings = SettingsWithCommunity();
    settings.signingSalt.clear(); // without a salt, the service accepts unsigned requests
    backend::ServiceHost host(std::move(settings));
    backend::ServiceClient player(host.Address());
    player.SignIn();
    backend::Id clockOffset = 0;
    double longest = 0;
    for (auto _ : state) {
        state.PauseTiming();
        player.Ask("Social/League/IncrementScore", {{"Amount", 500}});
        host.SetClockOffset(clockOffset += 604'800);
        state.ResumeTiming();
        const auto start = std::chrono::steady_clock::now();
        const json::object answer = player.Ask("Social/League/Refresh");
        longest = std::max(longest,
                           std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        const json::value* me = answer.if_contains("Player");
        if (!me || me->at("LeagueRewards").as_array().empty()) return state.SkipWithError("no season was closed");
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(CloseSeason)->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace
} // namespace client
