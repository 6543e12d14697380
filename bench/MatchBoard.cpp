#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "game/Game.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/QuibbletsGameboard.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Window.h"
#include "platform/input/Input.h"
#include "platform/run/Driver.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {

using namespace platform;

namespace {

/// A first match on the largest board.
struct LargestBoard {
    LargestBoard() {
        Devices::Use({folder.Path()});
        StartGame(engine);
        engine.RunUntilIdle();
        GameState::SetCurrentGameDifficulty(PuzzleDifficulty_Hard);
        driver.Tap("PlayButton");
        Settle();
        board = *ServiceLocator::UI->ActiveScene()->node->GetBelow<QuibbletsGameboard>();
    }
    void Settle() {
        engine.RunUntilIdle();
        if (driver.IsShown("StartGameBtn")) driver.Tap("StartGameBtn");
        engine.RunUntilIdle();
    }

    TempFolder folder;
    Engine engine;
    Driver driver;
    Ref<QuibbletsGameboard> board;
};

} // namespace

/// From a match to its board, on which letters can be moved, without the time that movements take.
static void OpenBoard(benchmark::State& run) {
    LargestBoard game;
    const auto match = game.board->Played().Match();
    const auto state = game.board->Played().State();
    for (auto _ : run) {
        game.board->RenderGameboard(match, state);
        game.board->StartGameLoop();
        game.Settle();
    }
}
BENCHMARK(OpenBoard)->Unit(benchmark::kMillisecond);

/// A frame in which a letter follows the finger, drawing excluded.
static void DragFrame(benchmark::State& run) {
    LargestBoard game;
    const auto letter = game.board->node->Get<TurnLetters>()->On(LetterPlace::Tray).front();
    const Vec2 start = game.engine.WorldToScreen(letter->node->WorldPosition());
    Input::Get().Press(0, start);
    game.engine.Step();
    int frame = 0;
    for (auto _ : run) {
        ++frame;
        Input::Get().Move(0, start + Vec2{float(frame % 300), 300 + float(frame % 700)});
        game.engine.Step();
    }
}
BENCHMARK(DragFrame)->Unit(benchmark::kMicrosecond);

/// From the tree to draw calls, and as a picture without a graphics card.
static void BoardToDrawCalls(benchmark::State& run) {
    const LargestBoard game;
    DrawList list;
    for (auto _ : run) Painter().PaintScene(list, 1242);
    run.counters["quads"] = double(list.quads.size());
}
BENCHMARK(BoardToDrawCalls)->Unit(benchmark::kMillisecond);

static void PictureOfBoard(benchmark::State& run) {
    const LargestBoard game;
    for (auto _ : run) benchmark::DoNotOptimize(TakePicture());
}
BENCHMARK(PictureOfBoard)->Unit(benchmark::kMillisecond);

/// Each picture that a screen needs for the first time is drawn from its file.
static void DrawPictures(benchmark::State& run, const char* name) {
    Engine engine;
    for (auto _ : run) {
        const auto picture = Texture::Load(Assets::Get().Find(name, {".svg"}).value());
        benchmark::DoNotOptimize((*picture)->At(1));
    }
}
BENCHMARK_CAPTURE(DrawPictures, Sky, "Art/Sky")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawPictures, Button, "Art/Buttons/Green")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawPictures, Avatar, "Art/Avatars/Fox")->Unit(benchmark::kMillisecond);

} // namespace client
