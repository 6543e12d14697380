#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "content/KnownETs.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "progression/reward_pass/RewardPassSamples.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "state/Resources.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// Measures how long the reward pass takes to open. The counter `longest_ms` contains the longest frame. It leaves out
/// the first opening, which also loads pictures and layouts.
void OpenRewardPass(benchmark::State& state) {
    RunningGame game;
    game::LivePlayer& player = *GameState::Player;
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    (*player.record.mutable_flags())["has_seen_reward_pass_help"] = 1;
    game::IncTurnsCompletedForFeatures(player, 200);
    ScheduleSampleSeasons(10);
    game.RunUntilIdle();
    game::GrantResource(player, game::KnownETs::RewardPassResource, 500, GameTime::Now(),
                        game::GrantContextType::Admin);
    double longest = 0;
    bool isFirst = true;
    for (auto _ : state) {
        const auto home = ServiceLocator::UI->LoadScene(UIManager::HomeScene, {}, false);
        game.RunUntilIdle();
        HomeEntries::Get().tabRequested("REWARDPASS", "bench");
        const double frame = LongestFrame(*game.engine, 60);
        if (!std::exchange(isFirst, false)) longest = std::max(longest, frame);
    }
    state.counters["longest_ms"] = longest;
    state.counters["challenges"] = double(ServiceLocator::RewardPass->GetChallenges().size());
}
BENCHMARK(OpenRewardPass)->Unit(benchmark::kMillisecond)->Iterations(30);

} // namespace
} // namespace client
