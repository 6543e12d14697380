#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/TestTimeZone.h"
#include "platform/scene/Arrangers.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

/// Records which of its functions the engine has called, such as OnCreated.
struct Diary : Component {
    static inline std::string hookLog;
    std::function<void(Diary&)> onCreated;

private:
    void Record(const char* hook) { hookLog += node->Name() + hook + " "; }
    void OnCreated() override {
        Record("+");
        if (node->Name() == "bad") throw std::runtime_error("spilled ink");
    }
    void OnEnabled() override { Record("on"); }
    void OnFirstFrame() override { Record("1st"); }
    void OnFrame() override { Record("f"); }
    void OnLateFrame() override { Record("l"); }
    void OnDisabled() override { Record("off"); }
    void OnDestroyed() override { Record("-"); }
};

class SceneTest : public testing::Test {
protected:
    static std::string TakeHookLog() { return std::exchange(Diary::hookLog, {}); }
    SceneTest() { Diary::hookLog.clear(); }
    Engine engine;
};

TEST_F(SceneTest, HooksRunInOrderAndOnlyWhileLive) {
    Node& root = Node::Create("r");
    Node& page = Node::Create("p", &root);
    page.SetActive(false);
    page.Add<Diary>();
    EXPECT_EQ(TakeHookLog(), "") << "components of a node that was never active get no hooks";
    page.SetActive(true);
    EXPECT_EQ(TakeHookLog(), "p+ pon ");
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "p1st pf pl ");
    root.SetActive(false);
    root.SetActive(false);
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "poff ");
    root.SetActive(true);
    page.Get<Diary>()->SetEnabled(false);
    page.Get<Diary>()->SetEnabled(true);
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "pon poff pon pf pl ");
    DestroyNow(root);
    EXPECT_EQ(TakeHookLog(), "poff p- ");
}

TEST_F(SceneTest, HiddenNodesGetTheirFirstFrameWhenShown) {
    Node& page = Node::Create("p");
    page.Add<Diary>();
    page.SetActive(false);
    engine.Step();
    page.SetActive(true);
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "p+ pon poff pon p1st pf pl ");
}

TEST_F(SceneTest, DestroyTakesEffectAtTheEndOfTheFrameAndClearsRefs) {
    Node& root = Node::Create("r");
    const Ref<Node> child = Node::Create("c", &root);
    const Ref<Diary> diary = child->Add<Diary>();
    auto captured = std::make_shared<int>();
    const std::weak_ptr<int> weakCaptured = captured;
    diary->onCreated = [captured = std::move(captured)](Diary&) {};
    engine.Step();
    Destroy(child);
    EXPECT_TRUE(child);
    EXPECT_EQ(root.ChildCount(), 1);
    TakeHookLog();
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "cf coff c- ") << "destroyed before the late hooks and the drawing";
    EXPECT_EQ(root.ChildCount(), 0);
    EXPECT_FALSE(child);
    EXPECT_THROW(diary->IsEnabled(), DestroyedObjectError);
    EXPECT_TRUE(weakCaptured.expired()) << "the component's memory is freed";
}

struct Rescuer : Component {
    std::function<void()> rescue;

private:
    void OnDestroyed() override { rescue(); }
};

TEST_F(SceneTest, HooksMayChangeATreeThatIsBeingDestroyed) {
    Node& root = Node::Create("r");
    Node& rescuer = Node::Create("rescuer", &root);
    Node& guest = Node::Create("g", &root);
    guest.Add<Diary>();
    rescuer.Add<Rescuer>().rescue = [&] {
        guest.SetParent(nullptr);
        Node::Create("late", &rescuer).Add<Diary>();
        EXPECT_THROW(rescuer.SetParent(nullptr), DestroyedObjectError)
            << "a node cannot be moved while it is being destroyed";
    };
    TakeHookLog();
    DestroyNow(root);
    EXPECT_EQ(TakeHookLog(), "late+ lateon lateoff late- ");
    engine.Step();
    EXPECT_EQ(TakeHookLog(), "g1st gf gl ");
}

TEST_F(SceneTest, FailingHooksAreLoggedAndEndNothingElse) {
    const LogRecorder log;
    std::string reported;
    Node& owner = Node::Create("owner");
    engine.uncaughtError.Add(*owner.shared_from_this(), [&](const std::string& error) { reported = error; });
    Node& bad = Node::Create("bad", &owner);
    bad.Add<Diary>();
    EXPECT_EQ(TakeHookLog(), "bad+ badon ");
    EXPECT_EQ(log.Count("spilled ink (Diary at owner/bad)"), 1);
    EXPECT_NE(reported.find("spilled ink"), reported.npos);

    engine.uncaughtError.Add(owner, [&](const std::string&) { throw std::runtime_error("dropped pen"); });
    bad.Add<Diary>();
    EXPECT_EQ(log.Count("dropped pen"), 1) << "an error of the error handler is not reported to the handler";
}

TEST_F(SceneTest, RestartDestroysAllNodesAndCancelsAllWaits) {
    int starts = 0;
    engine.SetStart([&] { Node::Create("boot " + std::to_string(++starts)); });
    engine.Step();
    bool hasResumed = false;
    WrapErrors([](bool* hasResumed) -> Task<void> {
        co_await Wait(10ms);
        *hasResumed = true;
    }(&hasResumed));
    engine.Restart();
    engine.Step(Seconds(.001));
    engine.Step();
    ASSERT_EQ(engine.Roots().size(), 1u);
    EXPECT_EQ(engine.Roots()[0]->Name(), "boot 2");
    EXPECT_FALSE(hasResumed);
}

TEST_F(SceneTest, ResumeReadsTheTimeZoneAgain) {
    const TestTimeZone home("Europe/Berlin");
    engine.Pause();
    setenv("TZ", "Asia/Tokyo", 1);
    engine.Resume(12h);
    EXPECT_EQ(UtcOffset(UtcClock::now()), 9h);
}

TEST_F(SceneTest, OnlyLongGapsCountAsPauses) {
    struct Guest : Component {
        int notifications = 0;
        void OnPaused(bool paused) override { notifications += paused; }
        void OnQuitting() override { ++notifications; }
    };
    const auto& guest = Node::Create("guest").Add<Guest>();
    const Seconds before = MainLoop::Get().RealTime();
    for (const auto& [gap, notifications] : {std::pair(2s, 0), {11s, 1}}) {
        engine.StepAfter(gap);
        EXPECT_EQ(guest.notifications, notifications);
    }
    EXPECT_NEAR((MainLoop::Get().RealTime() - before).count(), 13, .001) << "the whole gap counts as time";
    for (int clicks = 0; clicks < 2; ++clicks) engine.Quit();
    EXPECT_EQ(guest.notifications, 2) << "quitting twice calls OnQuitting once";
}

TEST_F(SceneTest, ObjectsCannotAddHandlersInTheirConstructor) {
    struct Butler : Object {
        explicit Butler(Signal<>& bell) {
            bell.Add(*this, [] {});
        }
    };
    Signal<> bell;
    EXPECT_THROW(std::make_shared<Butler>(bell), std::logic_error)
        << "handlers cannot be added in the owner's constructor";
}

TEST_F(SceneTest, LooksUpByClassNameAndPath) {
    Node& root = Node::Create("r");
    Node& hidden = Node::Create("card", &root);
    hidden.SetActive(false);
    Node& label = Node::Create("label", &hidden);
    Row& row = label.Add<Row>();
    EXPECT_EQ(root.GetBelow<LinearArranger>(), &row);
    EXPECT_EQ(label.GetUpwards<Canvas>(), nullptr);
    EXPECT_EQ(root.Find("card/label"), &label);
    EXPECT_EQ(root.Find("label"), &label);
    EXPECT_EQ(label.Path(), "r/card/label");
    const auto held = std::static_pointer_cast<Node>(hidden.shared_from_this()); // keeps the node alive, as tasks can
    DestroyNow(root);
    engine.Step();
    EXPECT_EQ(held->Path(), "card") << "a node can outlive its parents";
}

class PlacementTest : public SceneTest {
protected:
    PlacementTest() : canvas(Node::Create("canvas")) { canvas.Add<Canvas>(); }
    Node& canvas;
};

TEST_F(PlacementTest, ConvertsBetweenNodeWorldAndScreenUnits) {
    EXPECT_EQ(canvas.Size(), (Vec2{1242, 2688}));
    Node& node = Node::Create("n", &canvas);
    node.SetAnchors({1, 1}, {1, 1});
    node.SetAnchoredPosition({-21, -44});
    EXPECT_EQ(node.LocalPosition(), Vec3(600, 1300));
    EXPECT_NEAR(node.WorldPosition().y, 1300 * 10 / 2688., 1e-4);
    EXPECT_NEAR(engine.WorldToScreen(node.WorldPosition()).x, 1221, 1e-2);
    node.SetScale(2);
    node.SetAngle(90);
    const auto local = engine.ScreenToLocal({1221, 2644 + 20}, node);
    ASSERT_TRUE(local);
    EXPECT_NEAR(local->x, 10, 1e-2);
    EXPECT_NEAR(local->y, 0, 1e-2);
    node.SetRotation({0, 90, 0});
    EXPECT_FALSE(engine.ScreenToLocal({1221, 2644}, node));
}

TEST_F(PlacementTest, MovesToAnotherParentWithEitherKeepOption) {
    Node& tilted = Node::Create("tilted", &canvas);
    tilted.SetAngle(30);
    tilted.SetScale({2, 3, 1});
    tilted.SetAnchoredPosition({100, 50});
    Node& node = Node::Create("n", &canvas);
    node.SetAnchoredPosition({10, 20});
    node.SetAngle(30);
    const Corners before = node.WorldCorners();
    node.SetParent(&tilted, Keep::PlaceOnScreen);
    for (int i = 0; i < 4; ++i) EXPECT_LT((node.WorldCorners()[i] - before[i]).Length(), 1e-4);
    EXPECT_NEAR(node.Scale().y, 1 / 3., 1e-5);
    node.SetParent(&canvas);
    EXPECT_NEAR(node.Scale().y, 1 / 3., 1e-5);
    EXPECT_THROW(canvas.SetParent(&node), std::logic_error);
    tilted.SetScale(0); // as at the start of an animation
    node.SetParent(&tilted, Keep::PlaceOnScreen);
    tilted.SetScale(1);
    EXPECT_TRUE(std::isfinite(node.WorldPosition().x)) << "no infinite coordinates under a parent of scale 0";
}

TEST_F(PlacementTest, MoveBehindCopiesThePlacement) {
    Node &panel = Node::Create("panel", &canvas), &node = Node::Create("n", &canvas);
    for (const char* name : {"a", "b", "c"}) Node::Create(name, &panel).SetSizeDelta({200, 50});
    Node& b = *panel.Find("b");
    b.SetAngle(30);
    for (Node* mover : {&node, panel.Find("a"), panel.Find("c")}) {
        mover->MoveBehind(b);
        EXPECT_EQ(mover->SiblingIndex(), b.SiblingIndex() - 1);
        EXPECT_EQ(mover->WorldCorners(), b.WorldCorners());
    }
}

TEST_F(PlacementTest, StretchedNodesFollowTheirParent) {
    Node& card = Node::Create("card", &canvas);
    card.SetSizeDelta({400, 300});
    card.SetActive(false);
    Node& inner = Node::Create("inner", &card);
    inner.Stretch();
    inner.SetOffsets({10, 20}, {-30, -40});
    EXPECT_EQ(inner.Size(), (Vec2{360, 240}));
    card.SetSizeDelta({500, 300});
    EXPECT_EQ(inner.Size(), (Vec2{460, 240})) << "valid while inactive";
    EXPECT_NEAR(card.BoundsOf(inner).x, -240, .01);
    EXPECT_NEAR(card.BoundsOf(inner).Top(), 110, .01);
}

TEST_F(PlacementTest, HiddenChangesAreArrangedWhenShown) {
    Node& page = Node::Create("page", &canvas);
    Node& row = Node::Create("row", &page);
    row.SetSizeDelta({300, 100});
    row.Add<Row>();
    std::vector<Node*> cells;
    for (int i = 0; i < 3; ++i) {
        cells.push_back(&Node::Create("cell", &row));
        cells.back()->Stretch();
    }
    engine.Step();
    EXPECT_EQ(cells[0]->Size().x, 100);
    cells[2]->SetActive(false);
    engine.Step();
    EXPECT_EQ(cells[0]->Size().x, 150);
    page.SetActive(false);
    engine.Step();
    cells[2]->SetActive(true);
    page.SetActive(true);
    engine.Step();
    EXPECT_EQ(cells[0]->Size().x, 100);
}

TEST_F(PlacementTest, AColumnLeavesNoRoomForInactiveChildren) {
    Node& list = Node::Create("list", &canvas);
    list.SetSizeDelta({300, 1000});
    Column& column = list.Add<Column>();
    column.spacing = 10;
    column.padding = {5, 5, 20, 20};
    column.alignment = Alignment::Start;
    list.Add<FitContent>();
    std::vector<Node*> cells;
    for (const float height : {100, 200, 50}) {
        cells.push_back(&Node::Create("cell", &list));
        cells.back()->SetSizeDelta({80, height});
    }
    cells[1]->SetActive(false);
    engine.Step();
    EXPECT_EQ(list.Size().y, 200);
    const auto top = [&](int i) { return list.LocalRect().Top() - list.BoundsOf(*cells[i]).Top(); };
    EXPECT_FLOAT_EQ(top(2), 130);
    cells[1]->SetActive(true);
    list.LayoutNow();
    EXPECT_FLOAT_EQ(top(2), 340);
    EXPECT_EQ(list.Size().y, 410);
    column.SetEnabled(false);
    cells[1]->SetActive(false);
    engine.Step();
    EXPECT_FLOAT_EQ(top(2), 340) << "a disabled arranger does not move its children";
    column.SetEnabled(true);
    engine.Step();
    EXPECT_FLOAT_EQ(top(2), 130);
    cells[0]->SetSizeDelta({80, 60});
    engine.Step();
    EXPECT_FLOAT_EQ(top(2), 90) << "a size change of a child triggers a new layout";
}

TEST_F(PlacementTest, RowsShareTheRemainingWidth) {
    Node& bar = Node::Create("bar", &canvas);
    bar.SetSizeDelta({400, 100});
    bar.Add<Row>().spacing = 10;
    Node& icon = Node::Create("icon", &bar);
    icon.SetSizeDelta({80, 80});
    Node& one = Node::Create("one", &bar);
    Node& two = Node::Create("two", &bar);
    one.Stretch();
    two.Stretch();
    two.Add<LayoutItem>().share = {2, 0};
    engine.Step();
    EXPECT_EQ(icon.Size(), (Vec2{80, 80}));
    EXPECT_EQ(one.Size(), (Vec2{100, 100}));
    EXPECT_EQ(two.Size(), (Vec2{200, 100}));
    EXPECT_FLOAT_EQ(bar.BoundsOf(two).x, 0);
    bar.SetSizeDelta({700, 100});
    engine.Step();
    EXPECT_EQ(two.Size(), (Vec2{400, 100}));
}

TEST_F(PlacementTest, AGridFillsFromItsCorner) {
    Node& tray = Node::Create("tray", &canvas);
    tray.SetSizeDelta({320, 220});
    Grid& grid = tray.Add<Grid>();
    grid.cellSize = {100, 100};
    grid.spacing = {10, 10};
    grid.corner = Corner::LowerRight;
    std::vector<Node*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(&Node::Create("cell", &tray));
    engine.Step();
    EXPECT_EQ(cells[0]->LocalPosition(), Vec3(110, -60));
    EXPECT_EQ(cells[1]->LocalPosition(), Vec3(0, -60));
    EXPECT_EQ(cells[3]->LocalPosition(), Vec3(110, 50));
}

} // namespace platform
