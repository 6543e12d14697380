#include "progression/achievements/Goals.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "simulation/CommandRunner.h"
#include "state/PlayerLifecycle.h"

#include <benchmark/benchmark.h>

namespace {

/// A good turn against 100 open goals, of which so many move; with the commands that keep what it has brought.
void TurnAgainstGoals(benchmark::State& state) {
    platform::SetLogLevel(spdlog::level::off);
    const auto templates = std::make_shared<client::TestTemplates>();
    game::LivePlayer player(templates, game::CreatePlayer(platform::UtcClock::now(), 42));
    game::CommandTable commands;
    game::AddGoalCommands(commands);
    game::OpenGoals goals;
    for (int i = 0; i < 100; ++i)
        goals.push_back(&templates->Add(
            1000 + i, fmt::format("e_goal_{}", i),
            fmt::format(R"({{"achievement": {{"scoreAction": {{"type": "SubmitTurn", "allRequirements": [
                {{"type": "CorrectLetters", "intReq": {{"value": {}, "checkType": "GreaterThanOrEqualTo"}},
                  "useValueAsScore": true}}]}},
                "tiers": [{{"goals": [{{"score": 5000000}}]}}, {{"goals": [{{"score": 60000000}}]}},
                          {{"goals": [{{"score": 70000000}}]}}, {{"goals": [{{"score": 800000000}}]}}]}}}})",
                        i < state.range(0) ? 1 : 99)));
    const std::vector<game::ScoreValue> turn{
        {game::CorrectLetters, 5}, {game::CompletedWords, 3},  {game::TurnPoints, 31},     {game::PerfectTurn, 1},
        {game::BounsTiles, 2},     {game::CompletedWorLen, 4}, {game::MatchType, "normal"}};
    const auto now = platform::UtcClock::now();
    game::CommandStamps stamps;
    for (auto _ : state) {
        const auto weighed = game::Weigh(player, goals, game::SubmitTurn, turn, now);
        for (const auto& moved : weighed.Moved) {
            auto command = game::CreateScoreAchievementCommand(moved.achievement->entity_template_id(), moved.scoreInc);
            stamps.Stamp(command, now);
            benchmark::DoNotOptimize(game::RunCommand(commands, player, command));
        }
        player.pendingEvents.clear();
    }
    platform::SetLogLevel(spdlog::level::info);
}
BENCHMARK(TurnAgainstGoals)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

} // namespace
