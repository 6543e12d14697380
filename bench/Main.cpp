#include "state/FeatureHooks.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    // Disables the tutorial, which would otherwise interrupt the benchmarks, since these use new players.
    game::FeatureHooks::AreTutorialsAndLimitsOff = true;
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    benchmark::RunSpecifiedBenchmarks();
}
