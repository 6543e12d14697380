#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/TempFolder.h"
#include "bench/Work.h"
#include "game/Game.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/QuibbletsGameboard.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Window.h"
#include "platform/input/Input.h"
#include "platform/run/Driver.h"
#include "platform/run/WindowLoop.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"
#include "state/Flags.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/clues/ClueCell.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {

using namespace platform;

namespace {

/// Opens the first match of a player on the largest board.
struct LargestBoard {
    LargestBoard() {
        Devices::Use({folder.Path()});
        StartGame(engine);
        engine.RunUntilIdle();
        // Shows the power-up bar, which is hidden for new players.
        (*GameState::Player->record.mutable_flags())["powerup_bar_visible"] = 1;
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

/// Measures the time from opening a match until the player can move letters, without the duration of animations.
static void OpenBoard(benchmark::State& run) {
    LargestBoard game;
    const auto match = game.board->Model().Match();
    const auto state = game.board->Model().State();
    for (auto _ : run) {
        game.board->RenderGameboard(match, state);
        game.board->StartGameLoop();
        game.Settle();
    }
}
BENCHMARK(OpenBoard)->Unit(benchmark::kMillisecond);

/// Reports the longest frame while the match result opens. Opens the result once before measuring.
static void OpenGameOver(benchmark::State& run) {
    LargestBoard game;
    // The prize wheel would open after the match and disturb the measurement. It no longer opens once the player has
    // seen it 13 times.
    game::SetCounter(*GameState::Player, "game_finished_pw_seen", 99);
    Match match = game.board->Model().Match();
    match.Status = MatchStatus_Complete;
    const auto state = game.board->Model().State();
    auto open = [&, number = 0] mutable {
        match.UniqueId = fmt::format("over-{}", ++number);
        game.board->RenderGameboard(match, state);
        game.board->StartGameLoop();
        return LongestFrame(game.engine, 120);
    };
    open();
    double longest = 0;
    for (auto _ : run) longest = std::max(longest, open());
    if (!game.driver.IsShown("GameOverOverlay")) run.SkipWithError("the match result does not appear");
    run.counters["longest_ms"] = longest;
}
BENCHMARK(OpenGameOver)->Unit(benchmark::kMillisecond)->Iterations(10);

/// Reports the smallest font size of a clue, in layout units, on a phone, a short phone and a tablet. Checks every
/// tenth board of one difficulty.
static void SmallestClue(benchmark::State& run, const char* difficulty) {
    LargestBoard game;
    auto& levels = *ServiceLocator::LevelTemplates;
    const auto& boards = levels.KnownLevelsByDifficulty.at(difficulty);
    const std::int64_t me = GameState::Player->record.id();
    for (auto _ : run)
        for (const auto& [name, screen] :
             {std::pair("phone", Vec2{1242, 2688}), {"short", {1242, 2208}}, {"tablet", {2048, 2732}}}) {
            game.engine.SetScreenSize(screen);
            float smallest = 100;
            for (std::size_t i = 0; i < boards.size(); i += 10) {
                game.board->RenderGameboard(game.board->Model().Match(),
                                            *levels.CreatePracticeGame(me, difficulty, boards[i].first));
                game.engine.Step();
                for (const auto* clues : game.board->node->GetAllBelow<ClueCell>())
                    for (const auto* text : clues->node->GetAllBelow<Text>()) {
                        const auto corners = text->node->WorldCorners();
                        const float scale = (corners[2].y - corners[0].y) / text->node->Size().y,
                                    unit = game.engine.ScreenToWorld(screen).x * 2 / designWidth;
                        const float visibleSize = text->GetStyle().size * scale / unit;
                        if (text->node->IsActiveInTree()) smallest = std::min(smallest, visibleSize);
                    }
            }
            run.counters[name] = smallest;
        }
}
BENCHMARK_CAPTURE(SmallestClue, Easy, "Easy")->Iterations(1);
BENCHMARK_CAPTURE(SmallestClue, Medium, "Medium")->Iterations(1);
BENCHMARK_CAPTURE(SmallestClue, Hard, "Hard")->Iterations(1);

/// Measures the game time from a tap on "Done" to the next "Start", and the longest frame.
static void DoneToStart(benchmark::State& run, bool isImpatient) {
    LargestBoard game;
    for (auto _ : run) {
        const auto letters = game.board->node->Get<TurnLetters>()->LettersIn(LetterPlace::Tray);
        int placed = 0;
        for (const auto* tile : game.board->node->Get<BoardLayout>()->Tiles())
            for (const auto& letter : letters)
                if (placed < 4 && letter->place.kind == LetterPlace::Tray && tile->IsLetterCell() &&
                    !tile->IsSolved() && !tile->AttachedLetter() && tile->IsAnswer(letter->Letter())) {
                    game.driver.Drag(letter->node->Name(), tile->node->Name());
                    game.engine.RunUntilIdle();
                    ++placed;
                }
        game.driver.Tap("SubmitButton");
        int frames = 0;
        std::chrono::duration<double, std::milli> longest{0};
        for (; !game.driver.IsShown("StartGameBtn") && frames < 6000; ++frames) {
            if (isImpatient && frames % 60 == 30 && game.driver.IsShown("ClickCatch")) game.driver.Tap("ClickCatch");
            const auto start = std::chrono::steady_clock::now();
            game.engine.Step();
            longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
        }
        run.counters["longest_ms"] = longest.count();
        run.counters["seconds"] = frames / 60.;
        game.Settle();
    }
}
BENCHMARK_CAPTURE(DoneToStart, Patient, false)->Iterations(1);
BENCHMARK_CAPTURE(DoneToStart, WithTaps, true)->Iterations(1);

/// Measures a frame while a letter is dragged, without drawing.
static void DragFrame(benchmark::State& run, bool isEnlarged) {
    LargestBoard game;
    for (int i = 0; isEnlarged && i < 2; ++i) game.driver.Tap("Tile_0_0");
    game.engine.RunUntilIdle();
    const auto letter = game.board->node->Get<TurnLetters>()->LettersIn(LetterPlace::Tray).front();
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
BENCHMARK_CAPTURE(DragFrame, Whole, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(DragFrame, Enlarged, true)->Unit(benchmark::kMicrosecond);

/// Reports the frame rate that is possible while a letter is dragged, with software rendering.
static void DragInWindow(benchmark::State& run) {
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    LargestBoard game;
    WindowLoop loop("Quibblets");
    game.engine.frameRate = 10'000;
    const auto letter = game.board->node->Get<TurnLetters>()->LettersIn(LetterPlace::Tray).front();
    const Vec2 start = game.engine.WorldToScreen(letter->node->WorldPosition());
    Input::Get().Press(0, start);
    loop.Step();
    int frame = 0;
    for (auto _ : run) {
        ++frame;
        Input::Get().Move(0, start + Vec2{float(frame % 300), 300 + float(frame % 700)});
        loop.Step();
    }
    run.counters["frames"] = benchmark::Counter(frame, benchmark::Counter::kIsRate);
}
BENCHMARK(DragInWindow)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Measures converting the nodes of a board to draw calls.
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

/// Measures loading and rasterising a picture, as when a screen first shows it.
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
