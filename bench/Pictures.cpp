// For each picture, measures how long it takes to load it and to rasterise it in its original size. A screen waits that
// long when it shows the picture for the first time.
#include "bench/Work.h"
#include "platform/core/Files.h"
#include "platform/draw/Texture.h"

#include <benchmark/benchmark.h>

namespace client {

static void DrawEachPicture(benchmark::State& state) {
    constexpr int maxNames = 5;
    // The shortest time for each picture. Some rounds take longer because of other programs.
    std::map<std::string, double> shortest;
    for (auto _ : state)
        for (const auto& file : std::filesystem::recursive_directory_iterator(platform::AssetsFolder() / "Art")) {
            if (file.path().extension() != ".svg") continue;
            const double start = CpuMilliseconds();
            const auto picture = platform::Texture::Load(file.path());
            if (!picture) return state.SkipWithError(picture.error().c_str());
            (*picture)->At(1);
            double& shortestTime = shortest.emplace(file.path().stem(), 1e9).first->second;
            shortestTime = std::min(shortestTime, CpuMilliseconds() - start);
        }
    std::multimap<double, std::string, std::greater<>> pictures;
    for (const auto& [name, time] : shortest) pictures.emplace(time, name);
    state.counters["slowest_ms"] = pictures.begin()->first;
    std::string names;
    for (const auto& [time, name] : pictures | std::views::take(maxNames))
        names += fmt::format("{} {:.1f}, ", name, time);
    state.SetLabel(names.substr(0, names.size() - 2));
}
BENCHMARK(DrawEachPicture)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace client
