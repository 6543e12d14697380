#include "platform/core/Log.h"
#include "platform/draw/Text.h"
#include "platform/widgets/WidgetTest.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/TestLayouts.h"

namespace client {

using platform::Node;
using platform::RecyclingList;
using platform::Ref;

namespace {

struct Name : ListCellData, GridCellData {
    explicit Name(std::string text) : text(std::move(text)) {}
    std::string Subject() const override { return text; }
    std::string text;
};
struct Heading : Name {
    using Name::Name;
};

struct NameCell : ListCellItem {
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }
    std::string shown;
    int renderCount = 0;
    void OnNewDataReceived() override { Refresh(); }
    void Refresh() override {
        shown = DataAs<Name>().text;
        ++renderCount;
    }
};
struct HeadingCell : NameCell {
    static void Describe(platform::Description& d) { ListCellItem::Describe(d); }
};
struct NameTile : GridCellItem {
    std::string shown;
    void OnNewDataReceived() override { shown = DataAs<Name>().text; }
};

template <class Item = Name, class Base = ListCellData> std::vector<std::shared_ptr<Base>> Names(int count) {
    std::vector<std::shared_ptr<Base>> names;
    for (int i = 0; i < count; ++i) names.push_back(std::make_shared<Item>(std::to_string(i)));
    return names;
}

} // namespace

class ListViewsTest : public platform::WidgetTest {
protected:
    ListViewsTest() {
        platform::RegisterComponent<GridRowItem>();
        platform::RegisterComponent<HeadingCell>();
        platform::RegisterComponent<NameCell>();
        platform::RegisterComponent<NameTile>();
        platform::RegisterComponent<ScrollingListView>();
    }
    /// Creates a list with room for two and a half rows.
    ScrollingListView& MakeList() {
        return layouts.Create<ScrollingListView>(R"(
            <ScrollingListView at="centre" size="400x250">
              <RecyclingList name="Scroller"><NameCell name="ListItemPrefab" at="top" h="100"/></RecyclingList>
            </ScrollingListView>)",
                                                 screen);
    }
    /// Returns the texts of the visible cells, from the first on.
    std::string ShownTexts(ListViewBase& list) {
        std::string all;
        for (platform::ListCell* cell : list.Scroller->VisibleCells())
            all += dynamic_cast<NameCell&>(*cell).shown + " ";
        return all;
    }

    TestLayouts layouts;
};

TEST_F(ListViewsTest, CellsShowTheirItems) {
    auto& list = MakeList();
    list.Init();
    const ListItems names = Names(20);
    list.Populate(names);
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "0 1 2 ");

    auto* first = dynamic_cast<NameCell*>(list.GetCellViewAtDataIndex(0));
    list.Populate(names);
    EXPECT_EQ(first->renderCount, 1) << "an unchanged item must not be rendered again";
    dynamic_cast<Name&>(*names[0]).text = "zero";
    list.Refresh();
    EXPECT_EQ(ShownTexts(list), "zero 1 2 ");

    list.JumpToDataIndex(10);
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "10 11 12 ");
    dynamic_cast<Name&>(*names[0]).text = "nil";
    list.Refresh();
    list.JumpToDataIndex(0);
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "nil 1 2 ") << "an item that has changed while it was not visible must be updated";
    // Scrolls until the first item is out of sight. No other item reuses its cell.
    for (const float scrollPosition : {60, 100}) {
        list.Scroller->SetScrollPosition(scrollPosition);
        engine.Step();
    }
    dynamic_cast<Name&>(*names[0]).text = "none";
    list.Refresh();
    list.Scroller->SetScrollPosition(60);
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "none 1 2 3 ");
    list.CellHeightCallback = [](const ListCellData& item) { return item.CellIndex == 0 ? 250 : -1; };
    list.Populate(names);
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "none ");
    list.Populate({});
    EXPECT_EQ(ShownTexts(list), "");
}

TEST_F(ListViewsTest, IgnoresTapsAfterRowsMove) {
    auto& list = MakeList();
    list.Init();
    const auto areTapsIgnoredAfter = [&](ListItems items, float scrolledTo = 0) {
        for (int frame = 0; frame < 60; ++frame) engine.Step();
        EXPECT_FALSE(input.IsIgnoringTaps());
        list.Populate(std::move(items));
        list.Scroller->SetScrollPosition(scrolledTo);
        engine.Step();
        return input.IsIgnoringTaps();
    };
    EXPECT_FALSE(areTapsIgnoredAfter(Names(20))) << "the list was empty before";
    EXPECT_FALSE(areTapsIgnoredAfter(Names(20))) << "the new items have the same subjects";
    ListItems sorted = Names(20);
    std::swap(sorted[8], sorted[9]);
    EXPECT_FALSE(areTapsIgnoredAfter(sorted)) << "only rows that are not visible have moved";
    std::swap(sorted[0], sorted[9]);
    EXPECT_TRUE(areTapsIgnoredAfter(sorted));
    EXPECT_TRUE(areTapsIgnoredAfter(sorted, 100));
    EXPECT_FALSE(areTapsIgnoredAfter(sorted, 100));
}

TEST_F(ListViewsTest, UsesChainedDataSource) {
    struct Shelf : platform::ListDataSource {
        platform::Ref<ListCellItem> jar;
        int GetNumberOfCells(RecyclingList&) override { return 30; }
        float GetCellViewSize(RecyclingList&, int) override { return 125; }
        platform::ListCell* GetCellView(RecyclingList& list, int dataIndex, int) override {
            auto& cell = dynamic_cast<NameCell&>(list.GetCellView(*jar));
            cell.shown = fmt::format("jar{}", dataIndex);
            return &cell;
        }
    } shelf;
    auto& list = MakeList();
    shelf.jar = list.node->GetAllBelow<NameCell>().front();
    list.ChainedDelegate = &shelf;
    list.Init();
    list.Populate({});
    EXPECT_EQ(ShownTexts(list), "jar0 jar1 ");
    list.SnapToCell(20, [&] { EXPECT_EQ(ShownTexts(list), "jar20 jar21 "); });
}

TEST_F(ListViewsTest, SelectsCellByItemClass) {
    auto& list = layouts.Create<ScrollingListMultiView>(R"(
        <ScrollingListMultiView at="centre" size="400x250">
          <RecyclingList name="Scroller">
            <NameCell name="ListItemPrefabs" at="top" h="100"/>
            <HeadingCell name="ListItemPrefabs" at="top" h="150"/>
          </RecyclingList>
        </ScrollingListMultiView>)",
                                                        screen);
    list.RegisterCell<Heading, HeadingCell>();
    list.RegisterCell<Name, NameCell>();
    list.Init();
    list.Populate({std::make_shared<Heading>("A"), std::make_shared<Name>("Ann"), std::make_shared<Name>("Al")});
    engine.Step();
    EXPECT_EQ(ShownTexts(list), "A Ann ") << "the cells have heights of 150 and 100";
    EXPECT_TRUE(dynamic_cast<HeadingCell*>(list.GetCellViewAtDataIndex(0)));
    EXPECT_FALSE(dynamic_cast<HeadingCell*>(list.GetCellViewAtDataIndex(1)));

    struct UnmappedName : Name {
        using Name::Name;
    };
    const platform::LogRecorder log;
    list.Populate({std::make_shared<UnmappedName>("?")});
    EXPECT_EQ(ShownTexts(list), "? ") << "an unknown item uses the first kind of cell";
    EXPECT_GT(log.Count("failed to find mapped prefab cell for: 0"), 0);
}

TEST_F(ListViewsTest, FillsGridRowsInOrder) {
    auto& grid = layouts.Create<ScrollingGridView>(R"(
        <ScrollingGridView at="centre" size="300x300" CellsPerRow="3">
          <RecyclingList name="Scroller">
            <GridRowItem name="RowPrefab" at="top" h="100" row="">
              <NameTile name="CanonicalItem"/>
            </GridRowItem>
          </RecyclingList>
        </ScrollingGridView>)",
                                                   screen);
    grid.Init();
    grid.Init();
    grid.Populate(Names<Name, GridCellData>(7));
    engine.Step();
    std::string shown;
    for (const platform::ListCell* row : grid.Scroller->VisibleCells()) {
        for (const NameTile* tile : row->node->GetAllBelow<NameTile>())
            if (tile->node->IsActive()) {
                EXPECT_EQ(std::to_string(tile->CellIndex), tile->shown);
                EXPECT_EQ(tile->RowIndex, tile->CellIndex / 3);
                shown += tile->shown;
            }
        shown += "|";
    }
    EXPECT_EQ(shown, "012|345|6|");
    grid.Populate({});
    EXPECT_EQ(grid.GetNumberOfRows(), 0);
}

TEST_F(ListViewsTest, ScalesCellsToListHeight) {
    auto& box = layouts.Create<platform::OpacityGroup>(R"(
        <OpacityGroup at="centre" size="1000x800" column="">
          <Node h="100"/>
          <ScrollingListView node="list" h="*" scaleByHeight="true">
            <RecyclingList name="Scroller" horizontal="true">
              <NameCell name="ListItemPrefab" at="left" size="200x350"/>
            </RecyclingList>
          </ScrollingListView>
        </OpacityGroup>)",
                                                       screen);
    auto& list = *box.node->Find("list")->Get<ScrollingListView>();
    list.Init();
    list.Populate(Names(3));
    engine.Step();
    EXPECT_EQ(list.GetCellViewAtDataIndex(0)->node->Size(), (platform::Vec2{400, 700}));
}

TEST_F(ListViewsTest, CentresFirstItemOfHorizontalList) {
    const struct {
        int width;
        float padding;
    } cases[] = {{1000, 350}, {601, 150}, {603, 152}};
    for (const auto& c : cases) {
        auto& list = layouts.Create<ScrollingListView>(fmt::format(R"(
            <ScrollingListView at="centre" size="{}x200" centerFirstItem="true">
              <RecyclingList name="Scroller" horizontal="true">
                <NameCell name="ListItemPrefab" at="left" w="300"/>
              </RecyclingList>
            </ScrollingListView>)",
                                                                   c.width),
                                                       screen);
        list.Init();
        EXPECT_EQ(list.Scroller->paddingBefore, c.padding);
    }
}

} // namespace client
