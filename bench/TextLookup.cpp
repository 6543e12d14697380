#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "ui/Loc.h"
#include "ui/localization/LocalizationManager.h"

#include <benchmark/benchmark.h>

namespace {

using namespace client;

/// Measures how long it takes to look up a translated text and fill in two placeholders.
void LookUpTextWithTwoValues(benchmark::State& state) {
    ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
    ServiceLocator::Preferences->SetLocale("ru");
    ServiceLocator::LocalizationManager = std::make_shared<LocalizationManager>();
    platform::WrapErrors(ServiceLocator::LocalizationManager->EarlyInit({}));
    if (!Loc::HasKey(game::General, "matchview_summary_points_scored_plural"))
        state.SkipWithError("the text is missing");
    for (auto _ : state)
        benchmark::DoNotOptimize(Loc::alize(game::General, "matchview_summary_points_scored_plural",
                                            {{"name", "Mabel"}, {"score", "1,250"}}));
    ServiceLocator::LocalizationManager = nullptr;
    ServiceLocator::Preferences = nullptr;
}
BENCHMARK(LookUpTextWithTwoValues);

} // namespace
