#include "ui/ShownRun.h"

#include "platform/widgets/Button.h"
#include "platform/widgets/WidgetTest.h"

namespace client {

class ShownRunTest : public platform::WidgetTest {
protected:
    ShownRunTest() {
        ShowRun(shop, [this] { return now; }, [this] { told.push_back(now.id); });
    }
    client::Run now{.id = 1};
    std::vector<std::int64_t> told;
    platform::Button& shop = Box("shop", screen, {0, 0, 100, 100}).Add<platform::Button>();
};

TEST_F(ShownRunTest, APageHearsOfEachEndOnceAndBeforeTheNextTouch) {
    std::vector<std::int64_t> knownWhenTapped;
    shop.tapped.Add(shop, [&] { knownWhenTapped = told; });
    engine.Step();
    EXPECT_TRUE(told.empty());
    for (const client::Run next : {client::Run{.id = 1, .isOver = true}, {}, {.id = 2}}) {
        told.clear();
        now = next;
        input.Press(0, {50, 50});
        input.Release(0);
        engine.Step();
        EXPECT_EQ(knownWhenTapped, std::vector{next.id});
        engine.Step();
        EXPECT_EQ(told.size(), 1u);
    }
}

TEST_F(ShownRunTest, AllHearOfItInTheSameFrameThoughEachDrawsItselfAnew) {
    int drawn = 0;
    std::function<void(platform::Component&)> draw = [&](platform::Component& card) {
        ++drawn;
        ShowRun(card, [this] { return now; }, [&] { draw(card); });
    };
    for (const char* name : {"wheel", "race", "league"})
        draw(Box(name, screen, {0, 0, 100, 100}).Add<platform::Button>());
    drawn = 0;
    now.id = 2;
    engine.Step();
    EXPECT_EQ(drawn, 3);
}

TEST_F(ShownRunTest, WhoeverIsOutOfSightHearsOfItWhenHeComesBack) {
    shop.node->SetActive(false);
    now.id = 2;
    engine.Step();
    EXPECT_TRUE(told.empty());
    shop.node->SetActive(true);
    engine.Step();
    EXPECT_EQ(told, std::vector<std::int64_t>{2});
}

} // namespace client
