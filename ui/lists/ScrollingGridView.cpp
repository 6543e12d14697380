#include "ui/lists/ScrollingGridView.h"

#include "platform/scene/Description.h"

namespace client {

using platform::Ref;

void GridCellItem::SetData(std::shared_ptr<GridCellData> item, int row, int cellIndex, ScrollingGridView& grid) {
    data = std::move(item);
    RowIndex = row;
    CellIndex = cellIndex;
    containingView = grid;
    OnNewDataReceived();
}

// --- Rows

void GridRowItem::Describe(platform::Description& d) {
    ListCell::Describe(d);
    d.Bind<&GridRowItem::CanonicalItem>();
    d.Optional<&GridRowItem::SpawnedItems, &GridRowItem::Heading>();
}

void GridRowItem::SpawnItems(int count) {
    for (int i = 0; i < count; ++i) {
        platform::Node& cell = Copy(*CanonicalItem->node, CanonicalItem->node->Parent());
        cell.SetActive(true);
        SpawnedItems.push_back(cell.Get<GridCellItem>());
    }
    CanonicalItem->node->SetActive(false);
}

void GridRowItem::SetData(const GridItems& items, int row, ScrollingGridView& grid) {
    if (Heading) {
        const std::string& text = items.at(std::size_t(row) * SpawnedItems.size())->Heading;
        Heading->node->SetActive(!text.empty());
        Heading->SetText(text);
    }
    for (int i = 0; i < int(SpawnedItems.size()); ++i) {
        const int index = row * int(SpawnedItems.size()) + i;
        const bool isUsed = index < int(items.size());
        SpawnedItems[i]->node->SetActive(isUsed);
        if (isUsed) SpawnedItems[i]->SetData(items[index], row, index, grid);
    }
}

void GridRowItem::RefreshCellView() {
    for (const Ref<GridCellItem>& cell : SpawnedItems)
        if (cell && cell->node->IsActive()) cell->Refresh();
}

void GridRowItem::OnRecycled() {
    for (const Ref<GridCellItem>& cell : SpawnedItems)
        if (cell) cell->OnRecycled();
}

// --- The grid

void ScrollingGridView::Describe(platform::Description& d) {
    d.Bind<&ScrollingGridView::Scroller, &ScrollingGridView::RowPrefab, &ScrollingGridView::CellsPerRow>();
    d.Optional<&ScrollingGridView::RowHeight>();
}

void ScrollingGridView::Init() {
    if (std::exchange(isInitialized, true)) return;
    CellsPerRow = std::max(1, CellsPerRow);
    RowPrefab->SpawnItems(CellsPerRow);
    RowPrefab->node->SetActive(false);
    Scroller->SetDataSource(static_cast<platform::ListDataSource*>(this), *this);
}

void ScrollingGridView::Populate(GridItems items) {
    cells = std::move(items);
    Scroller->ReloadData();
}

void ScrollingGridView::SnapToCell(int row, const std::function<void()>& callback) {
    Scroller->JumpToDataIndex(row);
    if (callback) callback();
}

float ScrollingGridView::GetCellViewSize(platform::RecyclingList&, int row) {
    const bool hasHeading = !cells.at(std::size_t(row * CellsPerRow))->Heading.empty();
    return (RowHeight > 0 ? RowHeight : RowPrefab->node->Size().y) + (hasHeading ? RowPrefab->HeadingHeight() : 0);
}

platform::ListCell* ScrollingGridView::GetCellView(platform::RecyclingList& list, int dataIndex, int) {
    auto& row = static_cast<GridRowItem&>(list.GetCellView(*RowPrefab));
    row.SetData(cells, dataIndex, *this);
    return &row;
}

} // namespace client
