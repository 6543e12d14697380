// Measures reporting events to analytics, scheduling local notifications and opening the developer dialog.
#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "ui/DeveloperHook.h"
#include "ui/Reminders.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

template <class Work> double Measure(Work work) {
    const double start = CpuMilliseconds();
    work();
    return CpuMilliseconds() - start;
}

void CountAnalyticsEvent(benchmark::State& state) {
    RunningGame game;
    const auto count = [] {
        Stats::Count(StatsAction::turn_finished, {{StatsProp::points_won, 24},
                                                  {StatsProp::words_completed, 2},
                                                  {StatsProp::difficulty, std::string("easy")}});
    };
    double first = 0, next = 0;
    for (auto _ : state) {
        game.engine->Step();
        first += Measure(count);
        next += Measure(count);
    }
    state.counters["first_ms"] = benchmark::Counter(first, benchmark::Counter::kAvgIterations);
    state.counters["next_ms"] = benchmark::Counter(next, benchmark::Counter::kAvgIterations);
}
BENCHMARK(CountAnalyticsEvent)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void ScheduleThirtyNotifications(benchmark::State& state) {
    RunningGame game;
    LocalNotifManager::Get().Add({"bench", "", [](const ScheduleReminder& schedule) {
                                      for (int hours = 1; hours <= 30; ++hours)
                                          schedule(GameTime::Now() + std::chrono::hours(hours), "", "Your turn!");
                                  }});
    for (auto _ : state) LocalNotifManager::Get().DoFullSchedule();
}
BENCHMARK(ScheduleThirtyNotifications)->Unit(benchmark::kMillisecond);

/// Opens the developer dialog with the buttons of all tools and the list of information.
void OpenDeveloperDialog(benchmark::State& state) {
    if (!DeveloperHook::Open) return state.SkipWithError("release builds have no developer tools");
    GameConstants::IsReleaseBuild = false;
    RunningGame game;
    double first = 0, longest = 0;
    for (auto _ : state) {
        const double opening = Measure([&] {
            DeveloperHook::Open();
            game.engine->Step();
        });
        if (first == 0)
            first = opening;
        else
            longest = std::max(longest, opening);
        ServiceLocator::UI->CloseAllDialogs();
        game.engine->RunUntilIdle(platform::Seconds(5));
    }
    state.counters["first_ms"] = first;
    state.counters["longest_ms"] = longest;
    GameConstants::IsReleaseBuild = true;
}
BENCHMARK(OpenDeveloperDialog)->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace
} // namespace client
