#include "app/util/TempFolder.h"
#include "game/Game.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Pictures.h"
#include "platform/draw/Window.h"
#include "platform/scene/Engine.h"

#include <benchmark/benchmark.h>

namespace client {

/// Measures the time until the first frame is drawn, which shows the loading screen. Layouts and pictures are loaded
/// again each time.
static void StartToFirstFrame(benchmark::State& state) {
    const TempFolder folder;
    for (auto _ : state) {
        platform::Devices::Use({folder.Path()});
        auto engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        engine->Step();
        const auto picture = platform::TakePicture();
        state.PauseTiming();
        engine.reset();
        platform::DropUnusedPictures();
        state.ResumeTiming();
        if (picture->At(600, 20).b < .5f) {
            state.SkipWithError("the background is not drawn yet");
            break;
        }
    }
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond);

} // namespace client
