#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/regenerating_resource/RegeneratingResource.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PlayerLifecycle.h"
#include "state/Requirements.h"
#include "state/Resources.h"

#include <benchmark/benchmark.h>

namespace {

using game::LivePlayer;

/// Creates a new player with the game's own content.
std::shared_ptr<LivePlayer> MakePlayer() {
    auto player =
        std::make_shared<LivePlayer>(client::PackedTemplates(), game::CreatePlayer(platform::UtcClock::now(), 42));
    game::InitializeExperiments(*player, "{}");
    game::AssertAllResourceInitialValues(*player, platform::UtcClock::now());
    return player;
}

/// Measures how long it takes to check whether each feature is unlocked.
void CheckAllFeatures(benchmark::State& state) {
    const auto player = MakePlayer();
    std::vector<int> features;
    for (const auto* record : player->Templates().GetEntityTemplatesByTag(game::Feature))
        features.push_back(record->entity_template_id());
    const auto now = platform::UtcClock::now();
    for (auto _ : state)
        for (const int etid : features) benchmark::DoNotOptimize(game::CheckFeature(*player, etid, now));
    state.counters["features"] = double(features.size());
}
BENCHMARK(CheckAllFeatures)->Unit(benchmark::kMicrosecond);

/// Measures the check that runs in every frame while a resource regenerates.
void CheckRegeneration(benchmark::State& state) {
    const auto player = MakePlayer();
    const auto now = platform::UtcClock::now();
    for (auto _ : state)
        for (const auto* record : player->Templates().GetEntityTemplatesByTag(game::RegeneratingResource))
            benchmark::DoNotOptimize(game::IsRegenerationDue(*player, record->entity_template_id(), now));
}
BENCHMARK(CheckRegeneration)->Unit(benchmark::kMicrosecond);

/// Measures granting experience points, including level-ups and events. Logging is off.
void GrantExperience(benchmark::State& state) {
    platform::SetLogLevel(spdlog::level::off);
    const auto player = MakePlayer();
    const auto now = platform::UtcClock::now();
    for (auto _ : state) {
        game::GrantResource(*player, game::KnownETs::ResourceXp, 1, now, game::GrantContextType::Achievements);
        player->pendingEvents.clear();
    }
    platform::SetLogLevel(spdlog::level::info);
}
BENCHMARK(GrantExperience)->Unit(benchmark::kMicrosecond);

} // namespace
