// Measures the engine alone, without the game and without drawing.
#include "bench/Work.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

#include <benchmark/benchmark.h>

namespace platform {
namespace {

struct Decoration : Component {
    std::string text;
    Colour colour;
    static void Describe(Description& d) { d.Optional<&Decoration::text, &Decoration::colour>(); }
};

struct BenchDialog : Component {
    std::vector<Ref<Decoration>> rows;
    void OnTapped() {}
    static void Describe(Description& d) { d.Bind<&BenchDialog::rows>(); }
};

/// Writes the layout of a dialog to a file. It has about 120 nodes in rows and columns.
class DialogFile {
public:
    DialogFile() : folder(std::filesystem::temp_directory_path() / fmt::format("bench-{}", getpid())) {
        RegisterComponent<Decoration>();
        RegisterComponent<BenchDialog>();
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "Dialog.xml") << R"xml(<BenchDialog>
            <Node at="centre" size="980x1200" column="" pad="48" gap="24">
                <Node row="" repeat="20" gap="12">
                    <Decoration w="80" name="rows"/><Decoration text="A few words" name="rows"/>
                    <Node column=""><Decoration/><Decoration/></Node>
                </Node>
            </Node>
        </BenchDialog>)xml";
        ClearLoadedLayouts();
    }
    void ClearLoadedLayouts() const { Assets::Get().SetFolder(folder); }
    ~DialogFile() { std::filesystem::remove_all(folder); }

private:
    std::filesystem::path folder;
};

void IdleScene(benchmark::State& state) {
    Engine engine;
    Node& canvas = Node::Create("canvas");
    canvas.Add<Canvas>();
    for (int i = 0; i < 50; ++i) {
        Node& row = Node::Create("row", &canvas);
        for (int j = 0; j < 99; ++j) Node::Create("cell", &row).Add<Decoration>();
    }
    engine.Step();
    for (auto _ : state) engine.Step();
}
BENCHMARK(IdleScene)->Unit(benchmark::kMicrosecond);

void OpenDialog(benchmark::State& state) {
    Engine engine;
    const DialogFile file;
    Node& canvas = Node::Create("canvas");
    canvas.Add<Canvas>();
    for (auto _ : state) {
        Node* dialog = Assets::Get().Create("Dialog", &canvas);
        engine.Step();
        state.PauseTiming();
        DestroyNow(dialog);
        engine.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenDialog)->Unit(benchmark::kMicrosecond);

void ReadDialogFile(benchmark::State& state) {
    Engine engine;
    const DialogFile file;
    for (auto _ : state) {
        file.ClearLoadedLayouts();
        benchmark::DoNotOptimize(Assets::Get().Template("Dialog"));
    }
}
BENCHMARK(ReadDialogFile)->Unit(benchmark::kMicrosecond);

/// Opens and closes ten thousand dialogs, and reports the additional memory as "growth_kB".
void DialogsLeakNothing(benchmark::State& state) {
    for (auto _ : state) {
        Engine engine;
        const DialogFile file;
        const auto openAndClose = [&](int times) {
            for (int i = 0; i < times; ++i) {
                Destroy(Assets::Get().Create("Dialog"));
                engine.Step();
            }
        };
        openAndClose(1000);
        const double before = client::ResidentKilobytes();
        openAndClose(10000);
        state.counters["growth_kB"] = client::ResidentKilobytes() - before;
    }
}
BENCHMARK(DialogsLeakNothing)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
} // namespace platform
