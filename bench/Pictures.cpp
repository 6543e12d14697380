// Every picture of the game, read and drawn for the first time in its own size. A screen that shows it waits so long.
#include "bench/Work.h"
#include "platform/core/Files.h"
#include "platform/draw/Texture.h"

#include <benchmark/benchmark.h>

namespace client {

static void DrawEachPicture(benchmark::State& state) {
    constexpr int told = 5;
    std::multimap<double, std::string, std::greater<>> pictures; // the slowest first
    for (auto _ : state)
        for (const auto& file : std::filesystem::recursive_directory_iterator(platform::AssetsFolder() / "Art")) {
            if (file.path().extension() != ".svg") continue;
            const double start = WorkedMilliseconds();
            const auto picture = platform::Texture::Load(file.path());
            if (!picture) return state.SkipWithError(picture.error());
            (*picture)->At(1);
            pictures.emplace(WorkedMilliseconds() - start, file.path().stem());
        }
    state.counters["slowest_ms"] = pictures.begin()->first;
    std::string names;
    for (const auto& [time, name] : pictures | std::views::take(told)) names += fmt::format("{} {:.1f}, ", name, time);
    state.SetLabel(names.substr(0, names.size() - 2));
}
BENCHMARK(DrawEachPicture)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace client
