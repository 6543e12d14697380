#pragma once

#include "ui/lists/ListCells.h"

#include <typeindex>

namespace client {

/// A list of any length whose cells are filled from a list of items. Call Init once, then Populate as often as needed.
class ListViewBase : public platform::Component, protected platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    void Init();
    /// Scrolls back to the beginning. Where another row lies under the finger afterwards, a tap that was meant for the
    /// one before does not count.
    void Populate(ListItems items);
    /// For changes inside the items: the cells in sight show theirs once more, all others when they come back.
    void Refresh();

    int GetNumberOfCells() const { return int(cellData.size()); }
    ListCellItem* GetCellViewAtDataIndex(int dataIndex) const;
    void JumpToDataIndex(int dataIndex) { Scroller->JumpToDataIndex(dataIndex); }
    void SnapToCell(int dataIndex, const std::function<void()>& callback = {});
    /// After a delay, smoothly. Both offsets are shares: where in the window which point of the cell comes to lie.
    platform::Task<void> DelayScroll(int dataIndex, platform::Seconds delay, float scrollerOffset, float cellOffset,
                                     platform::Seconds scrollTime, bool useSpacing = true);

    platform::Ref<platform::RecyclingList> Scroller;

protected:
    virtual std::vector<ListCellItem*> Templates() const = 0;
    virtual const ListCellItem* TemplateFor(const ListCellData& item) const = 0;
    virtual float SizeOf(const ListCellData& item) const { return LengthOf(TemplateFor(item)); }

    // --- What the scroller asks
    int GetNumberOfCells(platform::RecyclingList&) override { return GetNumberOfCells(); }
    float GetCellViewSize(platform::RecyclingList&, int dataIndex) override { return SizeOf(*cellData[dataIndex]); }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;

private:
    void OnLateFrame() override;
    float PlaceOf(int dataIndex) const;
    float LengthOf(const ListCellItem* cellTemplate) const;
    void ScaleToScroller(ListCellItem& cell) const;

    ListItems cellData;
    struct Row {
        std::shared_ptr<ListCellData> item;
        float place;
    };
    std::vector<Row> seen;        // before it was filled anew in this frame
    bool centerFirstItem = false; // the first cell of a horizontal list begins in its middle
    bool scaleByHeight = false;   // cells grow with the list's height and keep their shape
};

/// All cells look alike.
class ScrollingListView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// The size of one cell along the list; 0 for the usual.
    std::function<float(const ListCellData&)> CellHeightCallback;
    /// Answers the scroller in the list's place, for cells that come from elsewhere. It outlives the list.
    platform::ListDataSource* ChainedDelegate = nullptr;

private:
    int GetNumberOfCells(platform::RecyclingList& list) override;
    float GetCellViewSize(platform::RecyclingList& list, int dataIndex) override;
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;
    std::vector<ListCellItem*> Templates() const override { return {ListItemPrefab.Get()}; }
    const ListCellItem* TemplateFor(const ListCellData&) const override { return ListItemPrefab.Get(); }
    float SizeOf(const ListCellData& item) const override;

    platform::Ref<ListCellItem> ListItemPrefab;
};

/// Several kinds of cells: `list.Show<HeaderData, HeaderCell>(); list.Show<MemberData, MemberCell>();`
class ScrollingListMultiView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// Which cell shows items of exactly this class.
    template <std::derived_from<ListCellData> Data, std::derived_from<ListCellItem> Cell> void Show() {
        cellOfData.insert_or_assign(typeid(Data), std::type_index(typeid(Cell)));
    }

private:
    std::vector<ListCellItem*> Templates() const override;
    const ListCellItem* TemplateFor(const ListCellData& item) const override;

    std::vector<platform::Ref<ListCellItem>> ListItemPrefabs;
    std::map<std::type_index, std::type_index> cellOfData;
};

} // namespace client
