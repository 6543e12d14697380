// Benchmarks of dialogs and sliding screens. Only DrawOpeningDialog measures drawing.
#include "app/ServiceLocator.h"
#include "bench/Work.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "platform/core/Task.h"
#include "platform/draw/Painter.h"
#include "platform/scene/Arrangers.h"
#include "simulation/TestSimulation.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

class RunningUI {
public:
    RunningUI() {
        features = RegisterFeatures();
        ServiceLocator::UI = ui;
        ui->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
    }
    ~RunningUI() { ServiceLocator::UI = nullptr; }

    platform::Engine engine;
    Features features;
    std::shared_ptr<UIManager> ui = std::make_shared<UIManager>();
};

/// Measures how long a dialog takes to open, and its slowest frame after that. The first opening is reported
/// separately, since it also loads the layout, the pictures and the font.
void OpenConfirmDialog(benchmark::State& state) {
    RunningUI running;
    double first = 0, longest = 0;
    for (auto _ : state) {
        const double start = CpuMilliseconds();
        WrapErrors(ConfirmDialog::Display(ConfirmDisposition::Neutral, "More tea?", "There is plenty left."));
        running.engine.Step();
        const double opening = CpuMilliseconds() - start;
        if (first == 0)
            first = opening;
        else
            longest = std::max({longest, opening, LongestFrame(running.engine, 20)});
        running.ui->CloseAllDialogs();
        running.engine.Step();
    }
    state.counters["first_ms"] = first;
    state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(OpenConfirmDialog)->Unit(benchmark::kMillisecond)->Iterations(100);

/// Opens the shop when all its pages are visible and all products are on sale.
void OpenFullShop(benchmark::State& state) {
    RunningUI running;
    const auto simulation = std::make_shared<TestSimulation>();
    simulation->commands = std::move(*running.features.commands);
    ServiceLocator::SimulationManager = simulation;
    ServiceLocator::Time = std::make_shared<TimeManager>();
    GameState::Player = std::make_shared<game::LivePlayer>(PackedTemplates());
    double longest = 0, opening = 0;
    bool isFirst = true; // the first opening is excluded, since it also loads the files
    for (auto _ : state) {
        const double start = CpuMilliseconds();
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Coins));
        running.engine.Step();
        if (!std::exchange(isFirst, false)) opening = std::max(opening, CpuMilliseconds() - start);
        longest = std::max(longest, LongestFrame(running.engine, 20));
        running.ui->CloseAllDialogs();
        running.engine.Step();
    }
    state.counters["opening_ms"] = opening;
    state.counters["longest_frame_ms"] = longest;
    GameState::Player = nullptr;
    ServiceLocator::Time = nullptr;
    ServiceLocator::SimulationManager = nullptr;
}
BENCHMARK(OpenFullShop)->Unit(benchmark::kMillisecond)->Iterations(30);

/// Measures how long the slowest frame of a dialog's opening animation takes to draw.
void DrawOpeningDialog(benchmark::State& state) {
    RunningUI running;
    platform::DrawList list;
    double longest = 0;
    for (auto _ : state) {
        WrapErrors(ConfirmDialog::Display(ConfirmDisposition::Neutral, "More tea?", "There is plenty left."));
        for (int i = 0; i < 20; ++i) {
            running.engine.Step();
            const double start = CpuMilliseconds();
            platform::Painter().PaintScene(list, 1242);
            longest = std::max(longest, CpuMilliseconds() - start);
        }
        running.ui->CloseAllDialogs();
        running.engine.Step();
    }
    state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(DrawOpeningDialog)->Unit(benchmark::kMillisecond)->Iterations(20);

struct BenchScene : BaseScene {
    static void Describe(platform::Description& d) { BaseScene::Describe(d); }
};
struct BenchScreen : ScreenView {
    static void Describe(platform::Description& d) { ScreenView::Describe(d); }
};

/// Slides from one screen to another. Each has about 400 nodes.
void SlideScreens(benchmark::State& state) {
    RunningUI running;
    platform::RegisterComponent<BenchScreen>();
    platform::Node& node = platform::Node::Create("scene", running.ui->Canvases().SceneCanvas.Get());
    auto& scene = node.Add<BenchScene>();
    std::vector<platform::Ref<ScreenView>> screens;
    for (int i = 0; i < 2; ++i) {
        platform::Node& screen = platform::Node::Create("screen", &node);
        screen.Stretch();
        for (int row = 0; row < 20; ++row) {
            platform::Node& line = platform::Node::Create("row", &screen);
            line.Add<platform::Row>();
            for (int cell = 0; cell < 19; ++cell)
                platform::Node::Create("cell", &line).Add<platform::Text>().SetText("tea");
        }
        screens.push_back(screen.Add<BenchScreen>());
        screens.back()->Init(scene, std::to_string(i));
    }
    double longest = 0;
    int next = 0;
    for (auto _ : state) {
        const platform::Ref<ScreenView> to = screens[next++ % 2], from = screens[next % 2];
        WrapErrors(from->Hide(false, false));
        WrapErrors(to->Show(from, false, false));
        longest = std::max(longest, LongestFrame(running.engine, 25));
    }
    state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(SlideScreens)->Unit(benchmark::kMillisecond)->Iterations(40);

struct BenchQuestion : AnswerDialog<bool> {
    static void Describe(platform::Description& d) {
        AnswerDialog::Describe(d);
        d.Bind<&BenchQuestion::text>();
    }
    platform::Ref<platform::Text> text;
};

/// Measures how much memory remains in use after ten thousand dialogs were opened and closed, as "growth_kB".
void QueuedDialogsLeakNothing(benchmark::State& state) {
    RunningUI running;
    platform::Assets::Get().Expect<BenchQuestion>("BenchQuestion");
    int answers = 0;
    const auto queueAndAnswer = [&] {
        for (int i = 0; i < 1000; ++i) {
            auto parameters = std::make_shared<AnswerDialogParams<bool>>();
            parameters->AssetName = "BenchQuestion";
            parameters->DialogLayer = 0;
            // Without an audio device, each sound would be recorded, which uses memory.
            parameters->PlayCloseSound = false;
            WrapErrors(
                [](std::shared_ptr<AnswerDialogParams<bool>> dialogParameters, int* count) -> platform::Task<void> {
                    co_await ShowForAnswer(std::move(dialogParameters));
                    ++*count;
                }(std::move(parameters), &answers));
        }
        while (running.ui->IsDialogOpen()) {
            running.ui->OnEscapePressed();
            running.engine.Step();
        }
    };
    for (auto _ : state) {
        queueAndAnswer();
        const double before = ResidentKilobytes();
        for (int i = 0; i < 10; ++i) queueAndAnswer();
        state.counters["growth_kB"] = ResidentKilobytes() - before;
        state.counters["answers"] = answers;
    }
}
BENCHMARK(QueuedDialogsLeakNothing)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
} // namespace client
