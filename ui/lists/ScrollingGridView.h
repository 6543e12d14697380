#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class GridRowItem;
class ScrollingGridView;

/// The data of a grid cell. Each grid derives its own class from this one.
struct GridCellData {
    virtual ~GridCellData() = default;
    std::string Heading; ///< a heading above the row; only the row's first cell may have one
};
using GridItems = std::vector<std::shared_ptr<GridCellData>>;

/// A cell of a ScrollingGridView.
class GridCellItem : public platform::Component {
public:
    void SetData(std::shared_ptr<GridCellData> item, int row, int cellIndex, ScrollingGridView& grid);
    /// Updates the cell after its item's data has changed.
    void Refresh() { OnNewDataReceived(); }
    /// Called when the cell's row is scrolled out of sight, and when the grid gets new items.
    virtual void OnRecycled() {}

    int RowIndex = -1, CellIndex = -1; // CellIndex is the index in the whole grid, not in the row

protected:
    virtual void OnNewDataReceived() {}
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*data); }
    ScrollingGridView& ContainingView() const { return *containingView; }

private:
    std::shared_ptr<GridCellData> data;
    platform::Ref<ScrollingGridView> containingView;
};

/// One row of cells. The grid's template contains one cell, which is copied to fill the row.
class GridRowItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d);

    void SpawnItems(int count);
    void SetData(const GridItems& items, int row, ScrollingGridView& grid);
    float HeadingHeight() const { return Heading ? Heading->node->Size().y : 0; }

private:
    void RefreshCellView() override;
    void OnRecycled() override;

    platform::Ref<GridCellItem> CanonicalItem;
    platform::Ref<platform::Text> Heading;
    std::vector<platform::Ref<GridCellItem>> SpawnedItems;
};

/// A grid of any length, built as a list of rows. Call Init once, then Populate whenever the items change.
class ScrollingGridView : public platform::Component, private platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    void Init();
    /// Replaces all items and scrolls back to the beginning.
    void Populate(GridItems items);
    /// Updates the visible cells after their items' data has changed. Does not scroll.
    void Refresh() { Scroller->RefreshVisibleCells(); }
    /// Scrolls to a row without an animation, then calls `callback`.
    void SnapToCell(int row, const std::function<void()>& callback = {});
    int GetNumberOfRows() const { return (int(cells.size()) + CellsPerRow - 1) / CellsPerRow; }

    platform::Ref<platform::RecyclingList> Scroller;

private:
    int GetNumberOfCells(platform::RecyclingList&) override { return GetNumberOfRows(); }
    float GetCellViewSize(platform::RecyclingList&, int) override;
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;

    GridItems cells;
    int CellsPerRow = 1;
    float RowHeight = 0; // 0 for the height of the template
    platform::Ref<GridRowItem> RowPrefab;
    bool isInitialized = false;
};

} // namespace client
