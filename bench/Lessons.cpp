#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "game/Game.h"
#include "platform/devices/Devices.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"
#include "state/FeatureHooks.h"
#include "tutorial/UXScriptManager.h"

#include <benchmark/benchmark.h>

namespace client {

using namespace platform;

namespace {

/// Starts the game for a new player, and runs it in simulated time until the tutorial lets the player place the first
/// letter.
struct FirstStart {
    FirstStart() {
        Devices::Use({folder.Path()});
        game::FeatureHooks::AreTutorialsAndLimitsOff = false;
        StartGame(engine);
        engine.RunUntilIdle();
        if (Driver().IsShown("StartGameBtn")) Driver().Tap("StartGameBtn");
        engine.RunUntilIdle();
    }
    ~FirstStart() { game::FeatureHooks::AreTutorialsAndLimitsOff = true; }
    TempFolder folder;
    Engine engine;
};

} // namespace

/// Measures the time from the start of the app to the first playable turn.
static void StartUntilFirstTurn(benchmark::State& state) {
    for (auto _ : state) {
        const FirstStart start;
        if (!ServiceLocator::UXScripts->IsScriptActive()) state.SkipWithError("the tutorial did not start");
    }
}
BENCHMARK(StartUntilFirstTurn)->Unit(benchmark::kMillisecond);

/// Measures how much time a tutorial takes per frame while it waits for the player.
static void UpdateWaitingTutorial(benchmark::State& state) {
    const FirstStart start;
    for (auto _ : state) ServiceLocator::UXScripts->Update();
}
BENCHMARK(UpdateWaitingTutorial)->Unit(benchmark::kMicrosecond);

} // namespace client
