// Measures opening each screen for the first time. This loads its layouts and draws its pictures and texts. Copying the
// pixels to the window is not included.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "platform/core/Headless.h"
#include "platform/core/TestDate.h"
#include "platform/draw/Painter.h"
#include "platform/draw/RasterBudget.h"
#include "platform/draw/Window.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

#include <sys/wait.h>
#include <unistd.h>

namespace client {
namespace {

/// The duration of a frame in milliseconds, and how much of it the engine's step and the drawing take.
struct Frame {
    double total = 0, stepping = 0, painting = 0;

    static Frame Combine(const Frame& a, const Frame& b, const double& (*pick)(const double&, const double&)) {
        return {pick(a.total, b.total), pick(a.stepping, b.stepping), pick(a.painting, b.painting)};
    }
};

/// Runs and draws one frame, like the game's window. Returns how long it took.
Frame NextFrame(platform::Engine& engine) {
    platform::WaitForBackgroundThreads();
    platform::DrawList list;
    const double start = CpuMilliseconds();
    engine.Step();
    const double opened = CpuMilliseconds();
    const platform::RasterBudget budgetScope(platform::Window::rasterBudget);
    platform::Painter().PaintScene(list, 1242);
    const double end = CpuMilliseconds();
    return {end - start, opened - start, end - opened};
}

/// Opens a screen from the home screen. Returns the longest total, stepping and painting times, which may come from
/// different frames.
Frame OpenFromHome(const Sample& sample) {
    const DisabledLog disabledLog;
    const TempFolder folder;
    platform::Devices::Use({folder.Path()});
    platform::SetTestDate(platform::TestNoon); // at this time of day, races are open
    platform::Engine engine;
    OpenSample(engine, {"", [] { return ServiceLocator::UI->LoadScene(UIManager::HomeScene); }, sample.prepare});
    StartGame(engine);
    while (!IsSampleOpen()) NextFrame(engine);
    for (int frame = 0; frame < 100; ++frame) NextFrame(engine); // waits until the loading screen has disappeared
    // Opens the screen in the input phase of a frame, as a tap does.
    engine.AddPhaseCallback(platform::FramePhase::Input, [open = sample.open](platform::Seconds) mutable {
        if (const auto openOnce = std::exchange(open, nullptr)) openOnce();
    });
    Frame longest;
    for (int frame = 0; frame < 200; ++frame) {
        const BaseScene* scene = ServiceLocator::UI->ActiveScene();
        const Frame next = NextFrame(engine);
        const bool isBehindLoadingScreen = ServiceLocator::UI->ActiveScene() != scene;
        if (!isBehindLoadingScreen) longest = Frame::Combine(longest, next, std::max<double>);
    }
    return longest;
}

/// Runs OpenFromHome in a child process, so that nothing is cached from other screens. Returns none if that fails.
std::optional<Frame> OpenForTheFirstTime(const Sample& sample) {
    int ends[2];
    if (pipe(ends) != 0) return {};
    platform::WaitForBackgroundThreads(); // waits for all threads, since the child process does not have them
    const pid_t child = fork();
    if (child == 0) {
        const Frame longest = OpenFromHome(sample);
        _exit(write(ends[1], &longest, sizeof longest) != sizeof longest);
    }
    close(ends[1]);
    Frame longest;
    const bool hasOpened = read(ends[0], &longest, sizeof longest) == sizeof longest;
    close(ends[0]);
    waitpid(child, nullptr, 0);
    return hasOpened ? std::optional(longest) : std::nullopt;
}

/// Returns the names and times of the slowest screens, to print them with the result.
std::string SlowestNames(const std::map<std::string, Frame>& screens, double Frame::* part) {
    constexpr int maxNames = 8;
    std::multimap<double, std::string, std::greater<>> sorted;
    for (const auto& [name, longest] : screens) sorted.emplace(longest.*part, name);
    std::string names;
    for (const auto& [time, name] : sorted | std::views::take(maxNames)) names += fmt::format(" {} {:.1f}", name, time);
    return names;
}

} // namespace

static void FirstSightOfEachScreen(benchmark::State& state) {
    // Shortest time of all repetitions, since other programs slow some of them down.
    static std::map<std::string, Frame> shortest;
    for (auto _ : state)
        for (const Sample* sample : Samples::All()) {
            if (sample->name.starts_with("devtools/")) continue; // players cannot open these screens
            const auto longest = OpenForTheFirstTime(*sample);
            if (!longest) return state.SkipWithError((sample->name + " does not open").c_str());
            Frame& best = shortest.emplace(sample->name, *longest).first->second;
            best = Frame::Combine(best, *longest, std::min<double>);
        }
    state.SetLabel(fmt::format("whole frames:{}; opening:{}; painting:{}", SlowestNames(shortest, &Frame::total),
                               SlowestNames(shortest, &Frame::stepping), SlowestNames(shortest, &Frame::painting)));
}
BENCHMARK(FirstSightOfEachScreen)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace client
