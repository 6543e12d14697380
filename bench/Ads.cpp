// What ads cost between two screens. Drawing is left out.
#include "ads/network/AdRecords.h"
#include "ads/planner/InterstitialPlanner.h"
#include "bench/RunningGame.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// The longest list, with nothing in it that is wanted.
void PlannerFindsNothing(benchmark::State& state) {
    const RunningGame game;
    game::SetCounter(*GameState::Player, "MatchesStarted", 100);
    for (auto _ : state) benchmark::DoNotOptimize(AskPlanner(Transition::Between, InterstitialContext::BackToLobby));
}
BENCHMARK(PlannerFindsNothing)->Unit(benchmark::kMicrosecond);

/// With all its records and counts.
void PaidAdIsRecorded(benchmark::State& state) {
    const RunningGame game;
    const SeenAd ad{.Format = platform::AdFormat::Rewarded, .Unit = "video", .StatsName = "highcpm"};
    for (auto _ : state) RecordPaidView(ad);
}
BENCHMARK(PaidAdIsRecorded)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
