#include "platform/draw/Painter.h"
#include "platform/motion/Burst.h"
#include "platform/motion/Trail.h"
#include "platform/widgets/WidgetTest.h"

namespace platform {

using namespace std::chrono_literals;

/// Tests decorative effects by counting the quads that they draw.
class EffectsTest : public WidgetTest {
protected:
    static size_t CountQuads() {
        DrawList list;
        Painter().PaintScene(list, 1242);
        return list.quads.size();
    }
};

TEST_F(EffectsTest, ABurstFliesApartEachTimeItAppears) {
    Node& node = AddBox("sparks", screen, {600, 600, 10, 10});
    node.SetActive(false);
    auto& burst = node.Add<Burst>();
    burst.count = 12;
    for (int i = 0; i < 2; ++i) {
        node.SetActive(true);
        engine.Step(300ms);
        EXPECT_EQ(CountQuads(), 12u);
        engine.Step(700ms);
        EXPECT_EQ(CountQuads(), 0u);
        node.SetActive(false);
    }
}

TEST_F(EffectsTest, TrailFollowsAMovingNode) {
    Node& node = AddBox("comet", screen, {100, 600, 10, 10});
    node.Add<Trail>().time = .1f;
    for (int i = 0; i < 10; ++i) {
        node.SetAnchoredPosition(node.AnchoredPosition() + Vec2{40, 0});
        engine.Step(20ms);
    }
    EXPECT_GE(CountQuads(), 3u);
    EXPECT_LE(CountQuads(), 6u) << "the trail covers only the last 0.1 s";
    for (int i = 0; i < 10; ++i) engine.Step(20ms);
    EXPECT_EQ(CountQuads(), 0u);
}

} // namespace platform
