#pragma once

#include "ui/lists/ListCells.h"

#include <typeindex>

namespace client {

/// A list of any length whose cells are filled from a list of items. Call Init once, then Populate whenever the items
/// change.
class ListViewBase : public platform::Component, protected platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    void Init();
    /// Replaces all items and scrolls back to the beginning. If this moves rows on screen, taps are ignored for a
    /// moment, so that the player does not tap the wrong row.
    void Populate(ListItems items);
    /// Updates the cells after their items' data has changed. Hidden cells are updated when they become visible again.
    void Refresh();

    int GetNumberOfCells() const { return int(cellData.size()); }
    ListCellItem* GetCellViewAtDataIndex(int dataIndex) const;
    void JumpToDataIndex(int dataIndex) { Scroller->JumpToDataIndex(dataIndex); }
    void SnapToCell(int dataIndex, const std::function<void()>& callback = {});
    /// Waits for `delay`, then scrolls to a cell. `cellOffset` selects a point of the cell, and `scrollerOffset` the
    /// point of the visible area to which it moves: 0 is the beginning, 1 the end.
    platform::Task<void> DelayScroll(int dataIndex, platform::Seconds delay, float scrollerOffset, float cellOffset,
                                     platform::Seconds scrollTime, bool useSpacing = true);

    platform::Ref<platform::RecyclingList> Scroller;

protected:
    virtual std::vector<ListCellItem*> Templates() const = 0;
    virtual const ListCellItem* TemplateFor(const ListCellData& item) const = 0;
    virtual float SizeOf(const ListCellData& item) const { return LengthOf(TemplateFor(item)); }

    // --- ListDataSource
    int GetNumberOfCells(platform::RecyclingList&) override { return GetNumberOfCells(); }
    float GetCellViewSize(platform::RecyclingList&, int dataIndex) override { return SizeOf(*cellData[dataIndex]); }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;

private:
    void OnLateFrame() override;
    float PositionOf(int dataIndex) const;
    float LengthOf(const ListCellItem* cellTemplate) const;
    void ScaleToScroller(ListCellItem& cell) const;

    ListItems cellData;
    struct Row {
        std::shared_ptr<ListCellData> item;
        float position;
    };
    /// The rows that were visible before Populate was called in this frame. Used to detect rows that have moved.
    std::vector<Row> previousRows;
    bool centerFirstItem = false; // a horizontal list starts with its first cell in the middle
    bool scaleByHeight = false;   // cells have the list's height and keep their aspect ratio
};

/// A list with one kind of cell.
class ScrollingListView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// Returns the size of a cell along the scroll direction; 0 for the default.
    std::function<float(const ListCellData&)> CellHeightCallback;
    /// A data source that replaces the list's own items. Has to outlive the list.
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

/// A list with several kinds of cells. Register a cell class for each class of data, for example with
/// `list.RegisterCell<HeaderData, HeaderCell>()`.
class ScrollingListMultiView : public ListViewBase {
public:
    static void Describe(platform::Description& d);

    /// Sets the cell class for items of exactly the class `Data`, not of derived classes.
    template <std::derived_from<ListCellData> Data, std::derived_from<ListCellItem> Cell> void RegisterCell() {
        cellOfData.insert_or_assign(typeid(Data), std::type_index(typeid(Cell)));
    }

private:
    std::vector<ListCellItem*> Templates() const override;
    const ListCellItem* TemplateFor(const ListCellData& item) const override;

    std::vector<platform::Ref<ListCellItem>> ListItemPrefabs;
    std::map<std::type_index, std::type_index> cellOfData;
};

} // namespace client
