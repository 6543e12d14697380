// What ads cost between two screens. Drawing is left out.
#include "ads/network/AdRecords.h"
#include "ads/planner/InterstitialPlanner.h"
#include "app/GameState.h"
#include "app/util/TempFolder.h"
#include "bench/Work.h"
#include "game/Game.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

class RunningGame {
public:
    RunningGame() {
        platform::SetLogLevel(spdlog::level::off);
        platform::Devices::Use({folder.Path()});
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        engine->RunUntilIdle(platform::Seconds(60));
    }
    ~RunningGame() {
        engine.reset();
        platform::SetLogLevel(spdlog::level::info);
    }

private:
    const TempFolder folder;
    std::unique_ptr<platform::Engine> engine;
};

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
