#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class GridRowItem;
class ScrollingGridView;

/// The data of a grid cell. Each grid derives its own.
struct GridCellData {
    virtual ~GridCellData() = default;
    std::string Heading; ///< shown above the row if this is its first cell
};
using GridItems = std::vector<std::shared_ptr<GridCellData>>;

/// A cell of a ScrollingGridView.
class GridCellItem : public platform::Component {
public:
    void SetData(std::shared_ptr<GridCellData> item, int row, int cellIndex, ScrollingGridView& grid);
    /// Updates the cell after a change inside its item.
    void Refresh() { OnNewDataReceived(); }
    /// Called when the cell's row is scrolled out of sight.
    virtual void OnRecycled() {}

    int RowIndex = -1, CellIndex = -1; // CellIndex counts through the whole grid

protected:
    virtual void OnNewDataReceived() {}
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*data); }
    ScrollingGridView& ContainingView() const { return *containingView; }

private:
    std::shared_ptr<GridCellData> data;
    platform::Ref<ScrollingGridView> containingView;
};

/// One row of cells. The grid's template has one cell, which is copied.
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
    // Filled in the template, so that each copy of the row refers to its own cells.
    std::vector<platform::Ref<GridCellItem>> SpawnedItems;
};

/// A grid of any length, as a list of rows. Call Init once, then Populate as often as needed.
class ScrollingGridView : public platform::Component, private platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    void Init();
    /// Replaces all items and scrolls back to the beginning.
    void Populate(GridItems items);
    /// Updates the visible cells after changes inside their items. Does not scroll.
    void Refresh() { Scroller->RefreshVisibleCells(); }
    /// Scrolls to a row.
    void SnapToCell(int row, const std::function<void()>& callback = {});
    int GetNumberOfRows() const { return (int(cells.size()) + CellsPerRow - 1) / CellsPerRow; }

    platform::Ref<platform::RecyclingList> Scroller;

private:
    int GetNumberOfCells(platform::RecyclingList&) override { return GetNumberOfRows(); }
    float GetCellViewSize(platform::RecyclingList&, int) override;
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;

    GridItems cells;
    int CellsPerRow = 1;
    float RowHeight = 0; // 0 for the template's own
    platform::Ref<GridRowItem> RowPrefab;
    bool isInitialized = false;
};

} // namespace client
