#include "platform/scene/Engine.h"
#include "platform/widgets/RecyclingList.h"

#include <benchmark/benchmark.h>

namespace platform {

namespace {
struct Rows : Component, ListDataSource {
    int count = 0;
    Ref<ListCell> row;
    int GetNumberOfCells(RecyclingList&) override { return count; }
    float GetCellViewSize(RecyclingList&, int) override { return 150; }
    ListCell* GetCellView(RecyclingList& list, int, int) override { return &list.GetCellView(*row); }
};
} // namespace

/// Measures one frame of a list that scrolls near its middle. The time must not depend on the length of the list.
static void ScrollingList(benchmark::State& state) {
    Engine engine;
    Node& window = Node::Create("list");
    window.SetSizeDelta({1200, 2000});
    Node& row = Node::Create("row", &window);
    for (int i = 0; i < 10; ++i) Node::Create("part", &row);
    row.SetActive(false);
    auto& rows = window.Add<Rows>();
    rows.count = int(state.range(0));
    rows.row = row.Add<ListCell>();
    auto& list = window.Add<RecyclingList>();
    list.SetDataSource(rows);
    list.ReloadData(.5f);
    const float middle = list.ScrollPosition();
    int frame = 0;
    for (auto _ : state) {
        list.SetScrollPosition(middle + float(++frame % 100) * 40);
        engine.Step();
    }
}
BENCHMARK(ScrollingList)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

} // namespace platform
