#include "ui/lists/ScrollingListView.h"

#include "platform/core/Log.h"
#include "platform/scene/Description.h"
#include "ui/DialogAnimations.h"

namespace client {

using platform::ListCell;
using platform::RecyclingList;
using platform::Vec2;

namespace {

bool HaveSameSubject(const ListCellData& one, const ListCellData& other) {
    return &one == &other ||
           (typeid(one) == typeid(other) && !one.Subject().empty() && one.Subject() == other.Subject());
}
} // namespace

void ListCellItem::SetData(std::shared_ptr<ListCellData> item, ListViewBase& list) {
    containingView = list;
    const bool isNew = data != item;
    data = std::move(item);
    if (std::exchange(isOutdated, false) || isNew) OnNewDataReceived();
}

// --- All lists

void ListViewBase::Describe(platform::Description& d) {
    d.Bind<&ListViewBase::Scroller>();
    d.Optional<&ListViewBase::centerFirstItem, &ListViewBase::scaleByHeight>();
}

void ListViewBase::Init() {
    const auto templates = Templates();
    // Computes the layout now, since a screen that is just opening has no sizes yet.
    if (scaleByHeight || centerFirstItem) node->Root().LayoutNow();
    for (size_t i = 0; i < templates.size(); ++i) {
        if (!templates[i]) continue;
        templates[i]->cellIdentifier = std::to_string(i);
        templates[i]->node->SetActive(false);
        if (scaleByHeight) ScaleToScroller(*templates[i]);
    }
    if (centerFirstItem && Scroller->horizontal && !templates.empty()) {
        const float freeLength = Scroller->ViewportSize() - LengthOf(templates.front());
        Scroller->paddingBefore = Scroller->paddingAfter = std::nearbyint(freeLength * .5f);
    }
    Scroller->SetDataSource(static_cast<platform::ListDataSource*>(this), *this);
}

void ListViewBase::ScaleToScroller(ListCellItem& cell) const {
    const Vec2 size = cell.node->Size();
    const float height = Scroller->node->Size().y;
    if (size.y <= 0) return;
    cell.CellHeight = height / size.y * size.x;
    cell.node->SetSize({cell.CellHeight, height});
}

float ListViewBase::PositionOf(int dataIndex) const {
    return Scroller->GetScrollPositionForDataIndex(dataIndex) - Scroller->ScrollPosition();
}

void ListViewBase::Populate(ListItems items) {
    if (previousRows.empty() && node->IsActiveInTree())
        for (const ListCell* cell : Scroller->VisibleCells())
            if (const size_t index = size_t(cell->dataIndex); index < cellData.size())
                previousRows.push_back({cellData[index], PositionOf(cell->dataIndex)});
    cellData = std::move(items);
    for (size_t i = 0; i < cellData.size(); ++i) cellData[i]->CellIndex = int(i);
    Scroller->ReloadData();
}

/// If Populate has moved a visible row, ignores taps for a moment, since a tap could hit the wrong row. This is checked
/// late in the frame, when the list has its new scroll position.
void ListViewBase::OnLateFrame() {
    const auto rows = std::exchange(previousRows, {});
    const auto isUnmoved = [this](const Row& row) {
        return std::ranges::any_of(cellData, [&](const auto& item) {
            return HaveSameSubject(*item, *row.item) && std::abs(PositionOf(item->CellIndex) - row.position) < 1;
        });
    };
    if (!std::ranges::all_of(rows, isUnmoved)) IgnoreTapsOnChange(*node);
}

void ListViewBase::Refresh() {
    Scroller->RefreshVisibleCells();
    for (ListCellItem* cell : Scroller->node->GetAllBelow<ListCellItem>())
        if (!cell->node->IsActive()) cell->isOutdated = true;
}

float ListViewBase::LengthOf(const ListCellItem* cell) const {
    if (!cell) return 0;
    if (cell->CellHeight > 0) return cell->CellHeight;
    return Scroller->horizontal ? cell->node->Size().x : cell->node->Size().y;
}

ListCell* ListViewBase::GetCellView(RecyclingList& list, int dataIndex, int) {
    const ListCellItem* cellTemplate = TemplateFor(*cellData[dataIndex]);
    if (!cellTemplate) return nullptr;
    auto& cell = static_cast<ListCellItem&>(list.GetCellView(*cellTemplate));
    cell.SetData(cellData[dataIndex], *this);
    return &cell;
}

ListCellItem* ListViewBase::GetCellViewAtDataIndex(int dataIndex) const {
    return static_cast<ListCellItem*>(Scroller->GetCellViewAtDataIndex(dataIndex));
}

void ListViewBase::SnapToCell(int dataIndex, const std::function<void()>& callback) {
    JumpToDataIndex(dataIndex);
    if (callback) callback();
}

platform::Task<void> ListViewBase::DelayScroll(int dataIndex, platform::Seconds delay, float scrollerOffset,
                                               float cellOffset, platform::Seconds scrollTime, bool useSpacing) {
    co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(delay));
    Scroller->JumpToDataIndex(dataIndex,
                              {scrollerOffset, cellOffset, useSpacing, {scrollTime, platform::Ease::InOutCubic}});
}

// --- Lists with one kind of cell

void ScrollingListView::Describe(platform::Description& d) {
    ListViewBase::Describe(d);
    d.Bind<&ScrollingListView::ListItemPrefab>();
}

int ScrollingListView::GetNumberOfCells(RecyclingList& list) {
    return ChainedDelegate ? ChainedDelegate->GetNumberOfCells(list) : ListViewBase::GetNumberOfCells(list);
}
float ScrollingListView::GetCellViewSize(RecyclingList& list, int dataIndex) {
    return ChainedDelegate ? ChainedDelegate->GetCellViewSize(list, dataIndex)
                           : ListViewBase::GetCellViewSize(list, dataIndex);
}
ListCell* ScrollingListView::GetCellView(RecyclingList& list, int dataIndex, int cellIndex) {
    return ChainedDelegate ? ChainedDelegate->GetCellView(list, dataIndex, cellIndex)
                           : ListViewBase::GetCellView(list, dataIndex, cellIndex);
}

float ScrollingListView::SizeOf(const ListCellData& item) const {
    const float size = CellHeightCallback ? CellHeightCallback(item) : 0;
    return size > 0 ? size : ListViewBase::SizeOf(item);
}

// --- Lists with several kinds of cells

void ScrollingListMultiView::Describe(platform::Description& d) {
    ListViewBase::Describe(d);
    d.Bind<&ScrollingListMultiView::ListItemPrefabs>();
}

std::vector<ListCellItem*> ScrollingListMultiView::Templates() const {
    std::vector<ListCellItem*> templates;
    for (const auto& cell : ListItemPrefabs) templates.push_back(cell.Get());
    return templates;
}

const ListCellItem* ScrollingListMultiView::TemplateFor(const ListCellData& item) const {
    if (ListItemPrefabs.empty()) return nullptr;
    if (const auto known = cellOfData.find(typeid(item)); known != cellOfData.end())
        for (const auto& cell : ListItemPrefabs)
            if (const ListCellItem* prefab = cell.Get(); prefab && known->second == typeid(*prefab)) return prefab;
    logger.Error("failed to find mapped prefab cell for: {} - {}, returning first prefab in list", item.CellIndex,
                 typeid(item).name());
    return ListItemPrefabs.front().Get();
}

} // namespace client
