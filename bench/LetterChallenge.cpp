// Measures dragging a letter over the stage of the letter challenge, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/letter_challenge/VaravView.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

void DragLetter(benchmark::State& state) {
    PlayerFixture fixture;
    ServiceLocator::Varav = std::make_shared<VaravManager>();
    ServiceLocator::Varav->Init();
    GameState::Player->record.mutable_varav_state()->set_current_letters("certain");
    auto* node = platform::Assets::Get().Create("UI/Varav/VaravView");
    auto& area = *node->GetBelow<LetterArea>();
    area.changed.Add(area, [&] { // checks the word at least as often as the real screen, which has five slots
        for (int slot = 0; slot < 5; ++slot) ServiceLocator::Varav->IsWordValid(area.StagedWord());
    });
    area.Setup("certain");
    area.SetInteractable(true);
    for (const char* letter : {"c", "e", "r", "t"}) area.Stage(letter);
    fixture.engine.Step();
    auto& dragged = *area.node->Find("letter_n")->Get<GameLetter>();
    area.BeginDrag(dragged);
    float phase = 0;
    double longest = 0;
    for (auto _ : state) {
        phase += .05f;
        const double start = CpuMilliseconds();
        area.Drag(dragged, {500 * std::sin(phase), 120 + 150 * std::sin(phase / 7)});
        fixture.engine.Step();
        longest = std::max(longest, CpuMilliseconds() - start);
    }
    ServiceLocator::Varav = nullptr;
    state.counters["longest_ms"] = longest;
}
BENCHMARK(DragLetter)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
