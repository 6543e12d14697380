// Screens that a player sees for the first time: their layouts are read, their pictures and texts drawn. Each sample
// opens in a game that has shown nothing but its start. What copies pixels to the window is left out.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "platform/draw/DrawingTime.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Pictures.h"
#include "platform/draw/Window.h"
#include "ui/Sample.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

struct Longest {
    double opening = 0, painting = 0; // in milliseconds
};

/// Drawn as in the window.
double LongestPainting(platform::Engine& engine, int frames) {
    platform::DrawList list;
    double longest = 0;
    for (int frame = 0; frame < frames; ++frame) {
        engine.Step();
        const double start = WorkedMilliseconds();
        const platform::DrawingTime time(platform::Window::drawingTime);
        platform::Painter().PaintScene(list, 1242);
        longest = std::max(longest, WorkedMilliseconds() - start);
    }
    return longest;
}

Longest OpenForTheFirstTime(const Sample& sample) {
    const Silence silence;
    const TempFolder folder;
    platform::DropUnusedPictures();
    platform::Devices::Use({folder.Path()});
    platform::Engine engine;
    OpenSample(engine, {"", [] {}, sample.prepare});
    StartGame(engine);
    while (!IsSampleOpen()) LongestPainting(engine, 1);
    LongestPainting(engine, 70); // until the loading screen has gone
    const double start = WorkedMilliseconds();
    sample.open();
    const double opening = WorkedMilliseconds() - start;
    return {opening, LongestPainting(engine, 60)};
}

/// The slowest, for a label.
std::string Names(const std::map<std::string, Longest>& screens, double Longest::* part) {
    constexpr int told = 8;
    std::multimap<double, std::string, std::greater<>> sorted;
    for (const auto& [name, longest] : screens) sorted.emplace(longest.*part, name);
    std::string names;
    for (const auto& [time, name] : sorted | std::views::take(told)) names += fmt::format(" {} {:.1f}", name, time);
    return names;
}

} // namespace

static void FirstSightOfEachScreen(benchmark::State& state) {
    std::map<std::string, Longest> shortest; // other programs slow some rounds down
    for (auto _ : state)
        for (const Sample* sample : Samples::All()) {
            const Longest now = OpenForTheFirstTime(*sample);
            Longest& known = shortest.emplace(sample->name, now).first->second;
            known = {std::min(known.opening, now.opening), std::min(known.painting, now.painting)};
        }
    state.SetLabel(fmt::format("painting:{}; opening:{}", Names(shortest, &Longest::painting),
                               Names(shortest, &Longest::opening)));
}
BENCHMARK(FirstSightOfEachScreen)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace client
