#include "platform/motion/Move.h"
#include "platform/scene/Engine.h"

#include <benchmark/benchmark.h>

namespace platform {

/// Advances 500 tweens in a scene of 5,000 nodes. With `isWholeFrame`, also runs the rest of the frame.
static void Tweens(benchmark::State& state, bool isWholeFrame) {
    Engine engine;
    std::vector<Node*> nodes;
    for (int i = 0; i < 50; ++i) {
        Node& group = Node::Create("group");
        for (int j = 0; j < 99; ++j) nodes.push_back(&Node::Create("node", &group));
    }
    for (size_t i = 0; i < 500; ++i) {
        const Timing timing{.length = Seconds(1), .loops = Endless, .backAndForth = true};
        if (i % 2)
            MoveTo(*nodes[i * 9], {100, 100}, timing);
        else
            ScaleTo(*nodes[i * 9], 2, timing);
    }
    engine.Step();
    for (auto _ : state) {
        if (isWholeFrame) {
            engine.Step();
        } else {
            MainLoop::Get().Advance(Seconds(1. / 60));
            AdvanceTweens();
        }
    }
}
BENCHMARK_CAPTURE(Tweens, Alone, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Tweens, WholeFrame, true)->Unit(benchmark::kMillisecond);

} // namespace platform
