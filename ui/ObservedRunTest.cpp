#include "ui/ObservedRun.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/TestTimeZone.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/WidgetTest.h"
#include "ui/BaseDialog.h"

namespace client {

class ObservedRunTest : public platform::WidgetTest {
protected:
    ObservedRunTest() {
        ObserveRun(shop, [this] { return currentRun; }, [this] { endedRuns.push_back(currentRun.id); });
        // The page also observes videos, which must not change its notifications about runs.
        ObserveVideos(shop, [] {});
    }
    client::Run currentRun{.id = 1};
    std::vector<std::int64_t> endedRuns;
    platform::Button& shop = AddBox("shop", screen, {0, 0, 100, 100}).Add<platform::Button>();
};

TEST_F(ObservedRunTest, ReportsEachEndOnceBeforeNextTouch) {
    std::vector<std::int64_t> endedRunsAtTap;
    shop.tapped.Add(shop, [&] { endedRunsAtTap = endedRuns; });
    engine.Step();
    EXPECT_TRUE(endedRuns.empty());
    for (const client::Run next : {client::Run{.id = 1, .isOver = true}, {}, {.id = 2}}) {
        endedRuns.clear();
        currentRun = next;
        input.Press(0, {50, 50});
        input.Release(0);
        engine.Step();
        EXPECT_EQ(endedRunsAtTap, std::vector{next.id});
        engine.Step();
        EXPECT_EQ(endedRuns.size(), 1u);
    }
}

TEST_F(ObservedRunTest, ReportsToAllPagesInOneFrame) {
    int drawCount = 0;
    std::function<void(platform::Component&)> draw = [&](platform::Component& card) {
        ++drawCount;
        ObserveRun(card, [this] { return currentRun; }, [&] { draw(card); });
    };
    for (const char* name : {"wheel", "race", "league"})
        draw(AddBox(name, screen, {0, 0, 100, 100}).Add<platform::Button>());
    drawCount = 0;
    currentRun.id = 2;
    engine.Step();
    EXPECT_EQ(drawCount, 3);
}

TEST_F(ObservedRunTest, ReportsToHiddenPageWhenShownAgain) {
    shop.node->SetActive(false);
    currentRun.id = 2;
    engine.Step();
    EXPECT_TRUE(endedRuns.empty());
    shop.node->SetActive(true);
    engine.Step();
    EXPECT_EQ(endedRuns, std::vector<std::int64_t>{2});
}

TEST_F(ObservedRunTest, ClosesDialogsWithoutPlayableRun) {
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

TEST_F(ObservedRunTest, DayEndsAtLocalMidnight) {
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
