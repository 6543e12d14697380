#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/compiler/ContentCompiler.h"
#include "content/EntityTemplateManager.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

namespace client {

namespace {

constexpr int recordCount = 5000, firstId = 30'000;

/// Returns a content file that is as large as the game's content may ever become.
const std::filesystem::path& LargeContentFile() {
    static const TempFolder folder;
    static const std::filesystem::path path = [] {
        game::ContentSet set;
        for (int id = firstId; id < firstId + recordCount; ++id) {
            auto& record = (*set.mutable_entity_templates())[id];
            record.set_entity_template_id(id);
            record.add_tags(game::Feature);
            auto& feature = *record.mutable_components()->mutable_feature();
            feature.mutable_requirements()->add_unlock()->set_check_subject("turns_completed_for_features");
            record.mutable_components()->mutable_derived();
            (*set.mutable_index()->mutable_entity_id_to_name())[id] = fmt::format("e_feature_number_{}", id);
            (*set.mutable_index()->mutable_entity_template_by_tag())["Feature"].add_entity_template_ids(id);
        }
        (void)WriteAllText(folder / "GameData.zip", PackContent(set));
        return folder / "GameData.zip";
    }();
    return path;
}

} // namespace

static void OpenContent(benchmark::State& state) {
    const auto& path = LargeContentFile();
    const auto before = mallinfo2().uordblks;
    std::size_t usedBytes = 0;
    for (auto _ : state) {
        EntityTemplateManager content;
        if (!content.OpenContent(path)) state.SkipWithError("cannot open the container");
        usedBytes = mallinfo2().uordblks - before;
    }
    state.counters["MB"] = double(usedBytes) / 1e6;
}
BENCHMARK(OpenContent)->Unit(benchmark::kMillisecond);

static void GetCachedTemplateById(benchmark::State& state) {
    EntityTemplateManager content;
    (void)content.OpenContent(LargeContentFile());
    for (int id = firstId; id < firstId + recordCount; ++id) (void)content.GetEntityTemplateById(id);
    int next = 0;
    for (auto _ : state) {
        next = (next + 1009) % recordCount;
        benchmark::DoNotOptimize(content.GetEntityTemplateById(firstId + next));
    }
}
BENCHMARK(GetCachedTemplateById)->Unit(benchmark::kNanosecond);

} // namespace client
