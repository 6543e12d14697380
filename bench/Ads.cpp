// Measures how long the game searches for a due prompt between two screens, and how long it takes to record a paid ad
// view. Draws nothing.
#include "ads/network/AdRecords.h"
#include "ads/planner/InterstitialPlanner.h"
#include "bench/RunningGame.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// Measures the search for a due prompt in the longest list of prompts. No prompt is due, so the whole list is checked.
void FindPromptWhenNoneIsDue(benchmark::State& state) {
    const RunningGame game;
    game::SetCounter(*GameState::Player, "MatchesStarted", 100);
    for (auto _ : state) benchmark::DoNotOptimize(FindDuePrompt(Transition::Between, InterstitialContext::BackToLobby));
}
BENCHMARK(FindPromptWhenNoneIsDue)->Unit(benchmark::kMicrosecond);

/// Measures recording a paid ad view, including the player's record and analytics.
void RecordPaidAdView(benchmark::State& state) {
    const RunningGame game;
    const ShownAdInfo ad{.Format = platform::AdFormat::Rewarded, .Unit = "video", .StatsName = "highcpm"};
    for (auto _ : state) RecordAdRevenueOfView(ad);
}
BENCHMARK(RecordPaidAdView)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
