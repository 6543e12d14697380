// Measures the largest solo puzzle: opening it, typing a letter, and zooming and panning, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "modes/solo/SoloGameScreen.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PuzzleDates.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

struct SoloFixture : PlayerFixture {
    SoloFixture() {
        ServiceLocator::UI = ui;
        ui->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
        game::InitializeExperiments(*GameState::Player, "{}");
        AddLargestBoard();
    }
    ~SoloFixture() { ServiceLocator::UI = nullptr; }

    void AddLargestBoard() {
        const TempFolder folder;
        const auto levels =
            std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path(), Random(1));
        const auto ready = levels->Init();
        while (!ready.IsReady()) engine.Step();
        auto& board = (*GameState::Player->record.mutable_solo_game_state()->mutable_day_states())[id.day];
        for (const auto& [level, place] : levels->KnownLevelsByDifficulty.at("Hard"))
            if (auto next = levels->CreateSoloGameWithLevel(level);
                next && next->cell_states_size() > board.cell_states_size())
                board = std::move(*next);
        board.set_difficulty("Hard");
        board.set_day_index(id.day);
        board.set_num_fillable_cells(game::CountFillableCells(board));
    }

    SoloGameScreen& Open() {
        auto* node = platform::Assets::Get().Create("UI/Solo/SoloGameScreen");
        auto& screen = *node->Get<SoloGameScreen>();
        const auto shown = screen.OnAboutToShow(std::make_shared<SoloGameScreenArguments>(id, false));
        while (!shown.IsReady()) engine.Step();
        engine.Step();
        return screen;
    }
    std::shared_ptr<UIManager> ui = std::make_shared<UIManager>();
    const game::SoloBoardId id{game::SoloBoard::Normal, game::LocalDayNumber(platform::UtcClock::now())};
};

void OpenSoloBoard(benchmark::State& state) {
    SoloFixture fixture;
    for (auto _ : state) {
        auto& screen = fixture.Open();
        state.PauseTiming();
        platform::DestroyNow(*screen.node);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenSoloBoard)->Unit(benchmark::kMillisecond);

/// Types a letter and deletes it, with a frame after each.
void TypeSoloLetter(benchmark::State& state) {
    SoloFixture fixture;
    auto& grid = *fixture.Open().node->Find("GameGrid")->Get<SoloGridGame>();
    grid.SelectInitialClue();
    for (auto _ : state) {
        grid.OnLetterPressed("X"); // a letter that completes no word
        fixture.engine.Step();
        grid.OnDeletePressed();
        fixture.engine.Step();
    }
    if (int(fixture.simulation->results.size()) < 2 * int(state.iterations()))
        state.SkipWithError("letters were rejected");
}
BENCHMARK(TypeSoloLetter)->Unit(benchmark::kMicrosecond);

void ZoomAndPanSoloBoard(benchmark::State& state) {
    SoloFixture fixture;
    const auto& screen = *fixture.Open().node;
    auto& grid = *screen.Find("GameGrid")->Get<SoloGridGame>();
    grid.SelectInitialClue();
    auto& view = *screen.Find("ZoomView")->Get<PinchZoomView>();
    double longest = 0;
    for (auto _ : state) {
        WrapErrors(view.ToggleZoom());
        longest = std::max(longest, LongestFrame(fixture.engine, 30));
        for (int i = 0; i < 10; ++i) {
            i % 2 ? grid.OnDeletePressed() : grid.OnLetterPressed("X");
            view.PanBy({-20, 15});
            longest = std::max(longest, LongestFrame(fixture.engine, 3));
        }
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(ZoomAndPanSoloBoard)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace client
