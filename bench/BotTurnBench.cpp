#include "match/rules/BotTurn.h"
#include "match/rules/TestBoard.h"

#include <benchmark/benchmark.h>

namespace game::test {

/// Computes a complete bot turn on an empty board of the largest size, where the most moves are possible.
static void BotTurn(benchmark::State& run) {
    BotDifficultyComponent difficulty;
    difficulty.set_pick_winning_move_chance(50);
    difficulty.set_winning_move_range_max(1);
    difficulty.set_losing_move_range_max(1);
    difficulty.set_bonus_usage_type(UseRightAway);
    difficulty.set_multiply_usage_type(UseToSolve);
    client::Random random(1);
    const auto board = MakeRandomBoard(11, 9, random);
    int seed = 0;
    for (auto _ : run) {
        auto state = board;
        const BotTurnRules rules{.player = me,
                                 .bot = opponent,
                                 .fill = {.seed = ++seed},
                                 .difficulty = run.range(0) ? &difficulty : nullptr};
        benchmark::DoNotOptimize(PlayBotTurn(state, rules, 5, random));
    }
}
BENCHMARK(BotTurn)->ArgName("difficulty")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// Like BotTurn, but the bot holds the five most frequent letters of the board. These allow the most moves.
static void LongestBotTurn(benchmark::State& run) {
    client::Random random(4);
    auto state = MakeRandomBoard(11, 9, random);
    std::map<std::string, int> counts;
    for (const auto& letter : state.remaining_letters()) ++counts[letter];
    std::vector<std::pair<int, std::string>> frequent;
    for (const auto& [letter, count] : counts) frequent.emplace_back(count, letter);
    std::ranges::sort(frequent, std::greater());
    for (const auto& [count, letter] : frequent | std::views::take(TraySize)) Deal(state, opponent, letter);

    BotDifficultyComponent difficulty;
    difficulty.set_bonus_usage_type(UseRightAway);
    difficulty.set_multiply_usage_type(UseToSolve);
    for (auto _ : run) benchmark::DoNotOptimize(ChooseDifficultyMove(state, opponent, difficulty, {}, random));
}
BENCHMARK(LongestBotTurn)->Unit(benchmark::kMillisecond);

} // namespace game::test
