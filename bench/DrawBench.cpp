// Measures drawing a screen as complex as a match: 1,500 visible nodes.
#include "platform/draw/Image.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/Text.h"
#include "platform/draw/Window.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"

#include <benchmark/benchmark.h>

using namespace platform;

namespace {

constexpr int visibleNodes = 1500;

Sprite TileSprite() {
    static const auto texture = Texture::FromSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" width="138" height="138">
        <rect width="138" height="138" rx="20" fill="#D9523D"/><rect width="138" height="128" rx="20" fill="#FF7A66"/></svg>)");
    return Sprite(*texture);
}

/// A scene like a match, with many tiles. Each tile contains a letter as a second node.
struct MatchScreen {
    Engine engine;
    Node& canvas = Node::Create("canvas");

    MatchScreen() {
        canvas.Add<Canvas>();
        for (int i = 0; i < visibleNodes / 2; ++i) {
            Node& tile = Node::Create("tile", &canvas);
            tile.SetSize({138, 138});
            tile.SetAnchoredPosition({float(i % 25) * 44 - 540, float(i / 25) * 80 - 1200});
            tile.Add<Image>().sprite = TileSprite();
            Node& letter = Node::Create("letter", &tile);
            letter.Stretch();
            Text& text = letter.Add<Text>();
            text.SetText(std::string(1, char('A' + i % 26)));
            text.SetFontSize(float(60 + i % 8 * 4));
        }
        engine.Step();
    }
};

void PaintMatchScreen(benchmark::State& state) {
    MatchScreen screen;
    DrawList list;
    for (auto _ : state) Painter().PaintScene(list, 1242);
    state.counters["quads"] = double(list.quads.size());
}
BENCHMARK(PaintMatchScreen)->Unit(benchmark::kMillisecond);

void TakePictureOfMatchScreen(benchmark::State& state) {
    MatchScreen screen;
    for (auto _ : state) benchmark::DoNotOptimize(TakePicture());
}
BENCHMARK(TakePictureOfMatchScreen)->Unit(benchmark::kMillisecond);

} // namespace
