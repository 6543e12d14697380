#include "ui/Loc.h"

#include <benchmark/benchmark.h>

namespace {

/// What screens do for every label that they fill.
void TextWithTwoValues(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(client::Loc::alize(game::General, "matchview_summary_points_scored_plural",
                                                    {{"name", "Mabel"}, {"score", "1,250"}}));
}
BENCHMARK(TextWithTwoValues);

} // namespace
