#include "platform/widgets/RecyclingList.h"
#include "platform/widgets/WidgetTest.h"

namespace platform {

using namespace std::chrono_literals;

class ScrollViewTest : public WidgetTest {
protected:
    ScrollViewTest() {
        view.content = content;
        content.SetAnchors({0, 1}, {1, 1});
        content.SetPivot({.5f, 1});
        content.SetSizeDelta({0, 3000});
        content.SetAnchoredPosition({});
    }
    float ScrollOffset() { return view.ContentPosition().y; }

    Node& window = AddBox("window", screen, {100, 500, 800, 1000});
    ScrollView& view = window.Add<ScrollView>();
    Node& content = Node::Create("content", &window);
};

TEST_F(ScrollViewTest, FollowsTheFingerAndKeepsMovingWithinItsEnds) {
    Press({500, 600});
    MoveTo({700, 800}, 10);
    EXPECT_NEAR(ScrollOffset(), 180, 21) << "the first movement starts the drag";
    EXPECT_EQ(view.ContentPosition().x, 0);
    Release();
    EXPECT_GT(view.Velocity().y, 100);
    engine.RunUntilIdle();
    EXPECT_GT(ScrollOffset(), 300);
    EXPECT_LE(ScrollOffset(), 2000);
    EXPECT_EQ(view.Velocity(), Vec2());

    Press({500, 600});
    MoveTo({500, 700}, 5);
    engine.Step(500ms);
    const float rested = ScrollOffset();
    Release();
    engine.RunUntilIdle();
    EXPECT_EQ(ScrollOffset(), rested) << "no inertia after the finger has rested";

    Press({500, 600});
    MoveTo({500, 1400}, 5);
    Release();
    engine.RunUntilIdle();
    EXPECT_NEAR(ScrollOffset(), 2000, .01f) << "a fast swipe stops at the end of the content";
}

TEST_F(ScrollViewTest, SpringsBackAfterBeingPulledPastItsEnd) {
    Press({500, 1400});
    MoveTo({500, 550}, 20);
    EXPECT_LT(ScrollOffset(), -300);
    EXPECT_GT(ScrollOffset(), -1000);
    Release();
    engine.RunUntilIdle();
    EXPECT_NEAR(ScrollOffset(), 0, .001f);
}

TEST_F(ScrollViewTest, CanBeDraggedAgainAfterItWasHiddenDuringADrag) {
    finger = 2; // a touch, not the mouse
    Press({500, 600});
    MoveTo({500, 700}, 5);
    window.SetActive(false);
    Release();
    window.SetActive(true);
    finger = 3; // each touch has a new id
    Press({500, 600});
    MoveTo({500, 1400}, 3);
    EXPECT_GT(ScrollOffset(), 500);
}

TEST_F(ScrollViewTest, PositionsSetByCodeStay) {
    Press({500, 600});
    MoveTo({500, 900}, 5);
    Release();
    for (int i = 0; i < 5; ++i) {
        content.SetAnchoredPosition({0, -500.f - float(i)});
        engine.Step();
        EXPECT_EQ(ScrollOffset(), -500.f - float(i)) << "neither inertia nor the spring moves the content";
    }
}

TEST_F(ScrollViewTest, TouchesStopTheMomentum) {
    Press({500, 600});
    MoveTo({500, 900}, 5);
    Release();
    engine.Step();
    const float before = ScrollOffset();
    Press({500, 600});
    const float held = ScrollOffset();
    engine.Step(200ms);
    EXPECT_LT(held - before, 70);
    EXPECT_EQ(ScrollOffset(), held);
}

TEST_F(ScrollViewTest, ButtonsInsideAreTappedOnlyWithoutADrag) {
    int taps = 0;
    Node& button = AddBox("button", content, {100, 2800, 200, 100});
    button.Add<PointerEvents>().click.Add(button, [&](PointerEvent&) { ++taps; });
    Tap({250, 1350});
    EXPECT_EQ(taps, 1);
    Press({250, 1350});
    MoveTo({250, 1390}, 3);
    MoveTo({250, 1350}, 3);
    Release();
    EXPECT_EQ(taps, 1);
}

TEST_F(ScrollViewTest, DragsAcrossAnInnerScrollViewMoveTheOuterOne) {
    Node& strip = AddBox("strip", content, {0, 2600, 800, 300});
    auto& inner = strip.Add<ScrollView>();
    inner.horizontal = true;
    inner.vertical = false;
    inner.Content().SetSizeDelta({1000, 0});
    inner.SetNormalizedPosition({0, 0});
    const float start = inner.ContentPosition().x;
    Press({500, 1200});
    MoveTo({510, 1400}, 5);
    EXPECT_GT(ScrollOffset(), 150);
    EXPECT_EQ(inner.ContentPosition().x, start);
    Release();
    view.SetContentPosition({});
    Press({500, 1200});
    MoveTo({100, 1210}, 5);
    EXPECT_LT(inner.ContentPosition().x, start - 150);
    EXPECT_EQ(ScrollOffset(), 0);
    Release();
    engine.RunUntilIdle();
    EXPECT_FLOAT_EQ(inner.NormalizedPosition().x, 1) << "the last card stays visible";
}

TEST_F(ScrollViewTest, WheelScrollsTheVerticalViewAroundAHorizontalOne) {
    auto& strip = AddBox("strip", content, {0, 0, 800, 3000}).Add<ScrollView>();
    strip.horizontal = true;
    strip.vertical = false;
    const auto turn = [this](float notches) {
        Input::Get().TurnWheel({500, 600}, notches);
        engine.Step();
    };
    turn(-1);
    EXPECT_GT(ScrollOffset(), 50);
    turn(-100);
    EXPECT_EQ(ScrollOffset(), 2000) << "stops at the end of the content";
    turn(100);
    EXPECT_EQ(ScrollOffset(), 0);
}

TEST_F(ScrollViewTest, NormalizedPositionCountsFromTheBottom) {
    EXPECT_FLOAT_EQ(view.NormalizedPosition().y, 1);
    view.SetNormalizedPosition({0, .25f});
    EXPECT_FLOAT_EQ(ScrollOffset(), 1500);
    EXPECT_FLOAT_EQ(view.NormalizedPosition().y, .25f);
    content.SetSizeDelta({0, 300});
    view.SetNormalizedPosition({});
    EXPECT_NEAR(ScrollOffset(), 0, .01f) << "content shorter than the view stays at the top";
}

/// A list of rows with a height of 100 units. Every third row is twice as high.
struct Rows : Component, ListDataSource {
    int count = 20;
    int createdCells = 0;
    Ref<ListCell> row;
    std::function<void()> onCellRequested; // called before each cell is returned

    int GetNumberOfCells(RecyclingList&) override { return count; }
    float GetCellViewSize(RecyclingList&, int index) override { return index % 3 == 2 ? 200 : 100; }
    ListCell* GetCellView(RecyclingList& list, int index, int) override {
        if (onCellRequested) onCellRequested();
        ListCell& cell = list.GetCellView(*row);
        if (cell.dataIndex < 0) ++createdCells;
        cell.node->SetName("row " + std::to_string(index));
        return &cell;
    }
};

class RecyclingListTest : public WidgetTest {
protected:
    RecyclingListTest() {
        Node& rowTemplate = Node::Create("template", &window);
        rowTemplate.SetActive(false);
        rows.row = rowTemplate.Add<ListCell>();
        rows.row->cellIdentifier = "row";
        list.SetDataSource(rows);
    }
    /// Returns the visible rows from the top, each with the position of its upper edge.
    std::string VisibleRows() {
        std::vector<std::pair<float, std::string>> found;
        for (const ListCell* cell : list.VisibleCells()) {
            const Rect bounds = window.BoundsOf(*cell->node);
            found.push_back({window.LocalRect().Top() - bounds.Top(), std::to_string(cell->dataIndex)});
            EXPECT_TRUE(cell->node->IsActiveInTree());
        }
        std::ranges::sort(found);
        std::string text;
        for (const auto& [top, name] : found) text += fmt::format("{}@{:.0f} ", name, top);
        return text;
    }

    Node& window = AddBox("list", screen, {0, 1000, 600, 500});
    RecyclingList& list = window.Add<RecyclingList>();
    Rows& rows = screen.Add<Rows>();
};

TEST_F(RecyclingListTest, CreatesCellsOnlyForVisibleRows) {
    list.paddingBefore = 50;
    list.spacing = 10;
    list.ReloadData();
    EXPECT_EQ(VisibleRows(), "0@50 1@160 2@270 3@480 ");
    EXPECT_FLOAT_EQ(list.ScrollSize() + list.ViewportSize(), 50 + 20 * 100 + 6 * 100 + 19 * 10);
    for (float position = 0; position <= list.ScrollSize(); position += 40) list.SetScrollPosition(position);
    EXPECT_LE(rows.createdCells, 7);
    list.SetScrollPosition(list.ScrollSize());
    EXPECT_EQ(VisibleRows(), "16@-30 17@80 18@290 19@400 ");
    EXPECT_EQ(list.GetCellViewAtDataIndex(3), nullptr);
    EXPECT_EQ(list.GetCellViewAtDataIndex(17)->node->Name(), "row 17");

    rows.count = 0;
    list.ReloadData();
    EXPECT_EQ(VisibleRows(), "");
    EXPECT_EQ(list.MiddleDataIndex(), -1);
    rows.count = 2;
    list.ReloadData(1);
    EXPECT_EQ(VisibleRows(), "0@50 1@160 ");
    EXPECT_FLOAT_EQ(list.ScrollSize(), 0) << "the whole content is visible";
}

TEST_F(RecyclingListTest, SourceMayReloadTheListWhileReturningACell) {
    rows.count = 3;
    rows.onCellRequested = [&] {
        if (rows.count == 3) { // adds a row and reloads the list while it requests a cell
            rows.count = 4;
            list.ReloadData();
        } else if (rows.count == 4) {
            rows.count = 0;
            list.ReloadData();
        }
    };
    list.ReloadData();
    EXPECT_EQ(VisibleRows(), "");
    rows.count = 20;
    list.ReloadData();
    EXPECT_EQ(VisibleRows(), "0@0 1@100 2@200 3@400 ");
}

TEST_F(RecyclingListTest, JumpsAlignAPointOfACellWithAPointOfTheViewport) {
    list.spacing = 20;
    list.ReloadData();
    const struct {
        int index;
        ListJump jump;
        float position;
    } cases[] = {
        {6, {}, 920},
        {6, {.scrollerOffset = .5f, .cellOffset = .5f}, 920 + 60 - 250},
        {6, {.scrollerOffset = .5f, .cellOffset = .5f, .useSpacing = false}, 920 + 50 - 250},
        {6, {.scrollerOffset = 1, .cellOffset = 1}, 920 + 120 - 500},
        {0, {.scrollerOffset = .5f}, 0},
        {19, {}, 20 * 120 + 6 * 100 - 20 - 500},
    };
    for (const auto& c : cases) {
        list.JumpToDataIndex(c.index, c.jump);
        EXPECT_FLOAT_EQ(list.ScrollPosition(), c.position);
    }
    bool hasArrived = false;
    list.JumpToDataIndex(0, {.timing = {1s, Ease::Linear}}).OnComplete([&] { hasArrived = true; });
    engine.Step(500ms);
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 1240);
    EXPECT_FALSE(hasArrived);
    engine.Step(500ms);
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 0);
    EXPECT_TRUE(hasArrived);
}

TEST_F(RecyclingListTest, DragsStopJumps) {
    list.ReloadData();
    const Tween jump = list.JumpToDataIndex(19, {.timing = {1s, Ease::Linear}});
    engine.Step(500ms);
    Press({300, 1250});
    MoveTo({300, 1150}, 5);
    EXPECT_FALSE(jump.IsRunning());
    const float position = list.ScrollPosition();
    engine.Step(500ms);
    EXPECT_FLOAT_EQ(list.ScrollPosition(), position);
}

TEST_F(RecyclingListTest, RepeatsTheJumpOnceTheListHasItsSize) {
    list.ReloadData();
    list.JumpToDataIndex(9, {.scrollerOffset = .5f, .cellOffset = .5f});
    window.SetSizeDelta({600, 300});
    engine.Step();
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 1200 + 50 - 150);
    list.SetScrollPosition(70);
    window.SetSizeDelta({600, 400});
    engine.Step();
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 70);
}

TEST_F(RecyclingListTest, ClampsPositionsSetByCode) {
    list.ReloadData();
    list.SetScrollPosition(list.ScrollSize());
    const float before = list.ScrollPosition();
    rows.count = 6;
    list.ReloadData();
    list.SetScrollPosition(before); // restores the old position, as after a reload
    EXPECT_FLOAT_EQ(list.ScrollPosition(), list.ScrollSize());
    list.SetScrollPosition(-200);
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 0);
}

TEST_F(RecyclingListTest, LoopsAndSnapsToTheMiddleCell) {
    rows.count = 4;
    list.looping = list.snapping = true;
    list.ReloadData();
    list.SetScrollPosition(-150);
    EXPECT_EQ(VisibleRows(), "2@-150 3@50 0@150 1@250 2@350 ");
    list.SnapTo(3);
    engine.RunUntilIdle();
    EXPECT_EQ(list.MiddleDataIndex(), 3);
    list.SnapTo(4);
    engine.RunUntilIdle();
    EXPECT_EQ(list.MiddleDataIndex(), 0) << "the list wraps around";
    EXPECT_EQ(VisibleRows(), "2@-100 3@100 0@200 1@300 2@400 ");

    Press({300, 1100});
    MoveTo({300, 1400}, 6);
    Release();
    engine.RunUntilIdle();
    const ListCell* middle = list.GetCellViewAtDataIndex(list.MiddleDataIndex());
    EXPECT_NEAR(window.BoundsOf(*middle->node).Centre().y, window.LocalRect().Centre().y, .01f);
}

TEST_F(RecyclingListTest, StopsTheTweensOfRecycledCells) {
    list.ReloadData();
    ListCell* first = list.GetCellViewAtDataIndex(0);
    auto tween = TweenValue(*first->node, [] { return 0; }, [](int) {}, 1, {10s});
    list.SetScrollPosition(800);
    EXPECT_FALSE(tween.IsRunning());
}

TEST_F(RecyclingListTest, FollowsContentThatCodeMoves) {
    list.ReloadData();
    list.GetScrollView().Content().SetAnchoredPosition({0, 400});
    engine.Step();
    EXPECT_TRUE(VisibleRows().starts_with("3@0 ")) << VisibleRows();
}

TEST_F(RecyclingListTest, DropsADestroyedSource) {
    list.ReloadData();
    DestroyNow(Ref<Component>(rows));
    list.SetScrollPosition(800);
    EXPECT_EQ(VisibleRows(), "");
}

} // namespace platform
