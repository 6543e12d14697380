// The letter challenge: a letter that a finger takes over the stage and back. Drawing is left out.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "bench/Work.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravView.h"
#include "platform/core/Log.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

void DragLetter(benchmark::State& state) {
    platform::SetLogLevel(spdlog::level::off);
    double longest = 0;
    {
        platform::Engine engine;
        const auto features = RegisterFeatures();
        ServiceLocator::Time = std::make_shared<TimeManager>();
        GameState::Player = std::make_shared<game::LivePlayer>(PackedTemplates());
        ServiceLocator::Varav = std::make_shared<VaravManager>();
        ServiceLocator::Varav->Init();
        GameState::Player->record.mutable_varav_state()->set_current_letters("certain");
        auto* node = platform::Assets::Get().Create("UI/Varav/VaravView");
        auto& area = *node->GetBelow<LetterArea>();
        area.changed.Add(area, [&] { // as the screen does for each slot
            for (int slot = 0; slot < 5; ++slot) ServiceLocator::Varav->IsWordValid(area.StagedWord());
        });
        area.Setup("certain");
        area.SetInteractable(true);
        for (const char* letter : {"c", "e", "r", "t"}) area.Stage(letter);
        engine.Step();
        auto& dragged = *area.node->Find("letter_n")->Get<GameLetter>();
        area.BeginDrag(dragged);
        float place = 0;
        for (auto _ : state) {
            place += .05f;
            const double start = WorkedMilliseconds();
            area.Drag(dragged, {500 * std::sin(place), 120 + 150 * std::sin(place / 7)});
            engine.Step();
            longest = std::max(longest, WorkedMilliseconds() - start);
        }
        GameState::Player = nullptr;
        ServiceLocator::Varav = nullptr;
        ServiceLocator::Time = nullptr;
    }
    platform::SetLogLevel(spdlog::level::info);
    state.counters["longest_ms"] = longest;
}
BENCHMARK(DragLetter)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
