#include "state/FeatureHooks.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments) {
    game::FeatureHooks::AreLessonsOff = true; // they would lead new players elsewhere
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
    benchmark::RunSpecifiedBenchmarks();
}
