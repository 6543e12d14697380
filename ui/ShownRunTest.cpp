#include "ui/ShownRun.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/TestTimeZone.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/WidgetTest.h"
#include "ui/BaseDialog.h"

namespace client {

class ShownRunTest : public platform::WidgetTest {
protected:
    ShownRunTest() {
        ObserveRun(shop, [this] { return now; }, [this] { endedRuns.push_back(now.id); });
        ObserveVideos(shop, [] {}); // the shop may also offer videos
    }
    client::Run now{.id = 1};
    std::vector<std::int64_t> endedRuns;
    platform::Button& shop = Box("shop", screen, {0, 0, 100, 100}).Add<platform::Button>();
};

TEST_F(ShownRunTest, APageHearsOfEachEndOnceAndBeforeTheNextTouch) {
    std::vector<std::int64_t> knownWhenTapped;
    shop.tapped.Add(shop, [&] { knownWhenTapped = endedRuns; });
    engine.Step();
    EXPECT_TRUE(endedRuns.empty());
    for (const client::Run next : {client::Run{.id = 1, .isOver = true}, {}, {.id = 2}}) {
        endedRuns.clear();
        now = next;
        input.Press(0, {50, 50});
        input.Release(0);
        engine.Step();
        EXPECT_EQ(knownWhenTapped, std::vector{next.id});
        engine.Step();
        EXPECT_EQ(endedRuns.size(), 1u);
    }
}

TEST_F(ShownRunTest, AllHearOfItInTheSameFrameThoughEachDrawsItselfAnew) {
    int drawn = 0;
    std::function<void(platform::Component&)> draw = [&](platform::Component& card) {
        ++drawn;
        ObserveRun(card, [this] { return now; }, [&] { draw(card); });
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
    EXPECT_TRUE(endedRuns.empty());
    shop.node->SetActive(true);
    engine.Step();
    EXPECT_EQ(endedRuns, std::vector<std::int64_t>{2});
}

TEST_F(ShownRunTest, NobodyStaysWhereNothingCanBePlayedAnyMore) {
    struct Page : BaseDialog {
        void Show() override {}
    };
    for (const client::Run run : {client::Run{.id = 1}, {.id = 1, .isOver = true}, {}}) {
        const platform::Ref<Page> page = platform::Node::Create("page", &screen).Add<Page>();
        page->SetEnabled(true);
        LeaveWhenRunEnds(*page, [run] { return run; });
        engine.Step();
        EXPECT_EQ(bool(page), run.id && !run.isOver);
    }
}

TEST_F(ShownRunTest, ADayEndsAtThePlayersMidnight) {
    const platform::TestTimeZone home("Asia/Tokyo");
    ServiceLocator::Time = std::make_shared<TimeManager>();
    const auto dayAt = [](const char* time) {
        EXPECT_TRUE(ServiceLocator::Time->Synchronize(time));
        return CurrentDay().id;
    };
    EXPECT_EQ(dayAt("1699973999000000000") + 1, dayAt("1699974000000000000"));
    ServiceLocator::Time.reset();
}

} // namespace client
