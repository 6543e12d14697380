#include "state/FeatureHooks.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    game::FeatureHooks::AreTutorialsOff =
        true; // otherwise the tutorial would interrupt the benchmarks, which use new players
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    benchmark::RunSpecifiedBenchmarks();
}
