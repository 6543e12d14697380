#include "bench/RunningGame.h"
#include "levels/LevelCreatorManager.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {

/// Chooses and creates the next board for a player who has played 5,000 boards. This has to fit into one frame.
static void CreateNextBoard(benchmark::State& run) {
    RunningGame game;
    game::SetCounter(*GameState::Player, "MatchesStarted", 5000);
    for (int i = 0; i < 5000; ++i)
        RememberLevel(fmt::format("{}_{:03}", std::array{"easy", "medium", "hard"}[i % 3], i / 3));
    for (auto _ : run) {
        const auto board = ServiceLocator::LevelCreator->CreateLevel(
            {.player = 7, .opponent = 8, .difficulty = "Medium"}, {}, "en-US", false);
        if (!board.IsReady() || !board.Result()) run.SkipWithError("no board was created");
    }
}
BENCHMARK(CreateNextBoard)->Unit(benchmark::kMicrosecond);

} // namespace client
