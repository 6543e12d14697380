#include "content/PackedContent.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/BoardGame.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Window.h"
#include "platform/input/Input.h"

#include <benchmark/benchmark.h>

namespace client {

static game::QuibbletGameState LargestBoard() {
    TempFolder folder;
    const auto levels = std::make_shared<QuibbletLevelTemplateManager>(PackedContentFolder(), folder.Path());
    (void)levels->Init();
    return *levels->CreatePracticeGame(game::test::me, "Hard");
}

/// From a started game to a board on which letters can be moved, without the time that movements take.
static void OpenBoard(benchmark::State& run) {
    const auto state = LargestBoard();
    for (auto _ : run) {
        BoardGame game;
        game.Begin(state);
        benchmark::DoNotOptimize(game.board->InputEnabled());
    }
}
BENCHMARK(OpenBoard)->Unit(benchmark::kMillisecond);

/// A frame in which a letter follows the finger over the largest board, drawing excluded.
static void DragFrame(benchmark::State& run) {
    BoardGame game;
    game.Begin(LargestBoard());
    const auto letter = game.Letters().On(LetterPlace::Tray).front();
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

/// The largest board from its tree to draw calls, and as a picture without a graphics card.
static void BoardToDrawCalls(benchmark::State& run) {
    BoardGame game;
    game.Begin(LargestBoard());
    DrawList list;
    for (auto _ : run) Painter().PaintScene(list, 1242);
    run.counters["quads"] = double(list.quads.size());
}
BENCHMARK(BoardToDrawCalls)->Unit(benchmark::kMillisecond);

static void PictureOfBoard(benchmark::State& run) {
    BoardGame game;
    Assets::Get().Create("UI/Looks/Sky", &Node::Create("background"));
    game.Begin(LargestBoard());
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
