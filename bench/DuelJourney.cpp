// Measures the duel journey: generating its levels, opening its map and scrolling it, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "state/ET.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

DuelJourneyEvent MakeEvent(std::int64_t id) {
    const auto now = GameTime::Now();
    DuelJourneyEvent event{id, now - std::chrono::hours(1), now + std::chrono::hours(50), {}, {}};
    event.config.levelRules.levels = {{60, 7, {{{1, 3}, 76052}, {{4, 6}, 76049}, {{7, 0}, 76050}}},
                                      {40, 9, {{{1, 3}, 76052}, {{4, 7}, 76049}, {{8, 0}, 76050}}}};
    event.config.levelRules.boards = {
        {{1, 4}, {{100, "Easy"}}}, {{5, 7}, {{100, "Medium"}}}, {{8, 0}, {{100, "Hard"}}}};
    return event;
}

void GenerateJourney(benchmark::State& state) {
    const PlayerFixture fixture;
    const auto& tuning = *ET::Find<game::DuelJourneyLocalComponent>(game::KnownETs::DuelJourneyLocalTuning);
    const JourneyOpponents opponents{&tuning.bot_names(), {"Cat", "Frog", "Panda"}, tuning.boss_characters(0)};
    auto event = MakeEvent(4'000'000);
    std::int64_t validJourneys = 0;
    for (auto _ : state) {
        ++event.uniqueId;
        const auto levels = GenerateJourneyLevels(event, event.config.levelRules, opponents);
        validJourneys +=
            levels.size() >= 7 && levels.back().opponentName == tuning.boss_characters(0).name() &&
            std::ranges::none_of(levels, [](const auto& level) {
                return level.opponentName.empty() || level.boardDifficulty.empty() || !level.botDifficultyEtid;
            });
    }
    if (validJourneys < state.iterations()) state.SkipWithError("a journey lacks a level or its boss");
}
BENCHMARK(GenerateJourney)->Unit(benchmark::kMicrosecond)->Iterations(100'000);

void OpenJourneyMap(benchmark::State& state) {
    RunningGame game;
    ServiceLocator::DuelJourney->SetEvents({MakeEvent(7)});
    auto& scene = *ServiceLocator::UI->ActiveScene();
    std::array<double, 61> frames; // shortest time at each scroll position; excludes delays that other programs cause
    frames.fill(1000);
    for (auto _ : state) {
        const auto screen = scene.GetScreenView("DuelJourney");
        screen->node->SetActive(true);
        screen->OnShowing(false);
        state.PauseTiming();
        auto& view = *screen->node->Find("scrollView")->Get<platform::ScrollView>();
        for (std::size_t i = 0; i < frames.size(); ++i) {
            view.SetNormalizedPosition({0, float(i) / 60});
            frames[i] = std::min(frames[i], LongestFrame(*game.engine, 1));
        }
        screen->node->SetActive(false);
        state.ResumeTiming();
    }
    state.counters["longest_frame_ms"] = std::ranges::max(frames);
}
BENCHMARK(OpenJourneyMap)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace client
