#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "simulation/LocalSimulationManager.h"
#include "state/Flags.h"

#include <benchmark/benchmark.h>

namespace client {

namespace {
struct Listener : platform::Object {
    int received = 0;
    void OnSetFlag(const game::SetFlagModelEvent&) { ++received; }
};
} // namespace

/// Measures the time from creating a simple command to receiving its result and event. Saving is not included.
static void SimpleCommand(benchmark::State& state) {
    const TempFolder folder;
    const auto commands = std::make_shared<game::CommandTable>();
    game::AddFlagCommands(*commands);
    const auto simulation = std::make_shared<LocalSimulationManager>(
        commands, std::make_shared<TestTemplates>(),
        SaveSettings{folder.Path(), "phrase", "salt", "blob", [] { return platform::UtcClock::now(); }});
    const auto started = simulation->Init(42, "1.2.003", nullptr);
    platform::MainLoop::Get().RunReady();
    const auto listener = std::make_shared<Listener>();
    started.Result().PlayerState->events.On(*listener, &Listener::OnSetFlag);
    simulation->SetPersistenceEnabled(false);
    int value = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(simulation->EnqueueCommand(game::CreateSetFlagCommand("tea", ++value)));
    if (listener->received != value) state.SkipWithError("an event was lost");
}
BENCHMARK(SimpleCommand)->Unit(benchmark::kMicrosecond);

} // namespace client
