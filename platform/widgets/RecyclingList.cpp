#include "platform/widgets/RecyclingList.h"

#include "platform/motion/Move.h"
#include "platform/scene/Description.h"

namespace platform {

void ListCell::Describe(Description& d) { d.Optional<&ListCell::cellIdentifier>(); }

void RecyclingList::Describe(Description& d) {
    d.Optional<&RecyclingList::horizontal, &RecyclingList::spacing, &RecyclingList::paddingBefore,
               &RecyclingList::paddingAfter, &RecyclingList::looping, &RecyclingList::snapping,
               &RecyclingList::snapSpeedThreshold>();
    d.Event<&RecyclingList::scrolled>("scrolled");
}

ScrollView& RecyclingList::GetScrollView() {
    if (!scroll) {
        scroll = node->GetOrAdd<ScrollView>();
        scroll->scrolled.Add(*this, &RecyclingList::OnScrolled);
        scroll->dragStarted.Add(*this, [this] { jumpTween.Stop(); });
    }
    scroll->horizontal = horizontal;
    scroll->vertical = !horizontal;
    return *scroll;
}

void RecyclingList::OnCreated() { GetScrollView(); }

void RecyclingList::OnResized() {
    if (!source) return;
    // Repeats the last jump, unless the list has been scrolled since. The target position of a jump depends on the size
    // of the list.
    if (repeatJump && ScrollPosition() == jumpPosition) repeatJump();
    FillViewport();
}

void RecyclingList::OnLateFrame() {
    if (source && ScrollPosition() != updatedPosition) OnScrolled(); // other code has moved the content
}

void RecyclingList::SetDataSource(ListDataSource* newSource, const Object& owner) {
    source = newSource;
    sourceOwner = &owner;
}

// --- The data

void RecyclingList::ReloadData(float scrollPositionFactor) {
    jumpTween.Stop();
    while (!visibleCells.empty())
        for (const VisibleCell& visibleCell : std::exchange(visibleCells, {})) Recycle(visibleCell);
    const int count = source && sourceOwner ? std::max(0, source->GetNumberOfCells(*this)) : 0;
    cellStarts.assign(1, paddingBefore);
    for (int i = 0; i < count; ++i)
        cellStarts.push_back(cellStarts.back() + std::max(0.f, source->GetCellViewSize(*this, i)) + spacing);
    contentLength = float(cellStarts.back()) + paddingAfter - (count > 0 && !looping ? spacing : 0);

    Node& content = GetScrollView().Content();
    scroll->isEndless = looping && count > 0;
    content.SetAnchors(horizontal ? Vec2{0, 0} : Vec2{0, 1}, horizontal ? Vec2{0, 1} : Vec2{1, 1});
    content.SetPivot(horizontal ? Vec2{0, .5f} : Vec2{.5f, 1});
    content.SetSizeDelta(horizontal ? Vec2{contentLength, 0} : Vec2{0, contentLength});
    repeatJump = [=, this] {
        MoveContentTo(ScrollSize() * scrollPositionFactor);
        jumpPosition = ScrollPosition();
    };
    repeatJump();
    FillViewport();
}

ListCell& RecyclingList::GetCellView(const ListCell& cellTemplate) {
    auto& reusableCells = freeCells[cellTemplate.cellIdentifier];
    std::erase_if(reusableCells, [](const auto& cell) { return !cell; });
    if (reusableCells.empty()) {
        Node& copy = Copy(*cellTemplate.node, &GetScrollView().Content());
        return *copy.Get<ListCell>();
    }
    // Prefers the cell that showed the same data before: it may have nothing to update.
    auto reusableCell =
        std::ranges::find(reusableCells, requestedIndex, [](const auto& cell) { return cell->dataIndex; });
    if (reusableCell == reusableCells.end()) --reusableCell;
    const Ref<ListCell> cell = *reusableCell;
    reusableCells.erase(reusableCell);
    return *cell;
}

ListCell* RecyclingList::GetCellViewAtDataIndex(int dataIndex) const {
    for (const VisibleCell& visibleCell : visibleCells)
        if (visibleCell.cell && DataIndexOf(visibleCell.virtualIndex) == dataIndex) return visibleCell.cell.Get();
    return nullptr;
}

std::vector<ListCell*> RecyclingList::VisibleCells() const {
    std::vector<ListCell*> cells;
    for (const VisibleCell& visibleCell : visibleCells)
        if (visibleCell.cell) cells.push_back(visibleCell.cell.Get());
    return cells;
}

void RecyclingList::RefreshVisibleCells() {
    for (ListCell* cell : VisibleCells()) cell->RefreshCellView();
}

// --- Visible cells. Each has a number, which in a looping list continues beyond both ends of the data.

int RecyclingList::DataIndexOf(long virtualIndex) const {
    const long count = NumberOfCells();
    return int(((virtualIndex % count) + count) % count);
}

float RecyclingList::StartOf(long virtualIndex) const {
    const int index = DataIndexOf(virtualIndex);
    return float(cellStarts[size_t(index)] + double((virtualIndex - index) / NumberOfCells()) * contentLength);
}

long RecyclingList::VirtualIndexAt(float position) const {
    const long round = looping ? long(std::floor(position / contentLength)) : 0;
    const double positionInRound = position - double(round) * contentLength;
    const long index = std::ranges::upper_bound(cellStarts, positionInRound) - cellStarts.begin() - 1;
    return round * NumberOfCells() + std::clamp(index, 0l, long(NumberOfCells()) - 1);
}

void RecyclingList::FillViewport() {
    // Callbacks may move or reload the list, which calls this function again. The inner call then fills the list, and
    // the outer call stops.
    const long call = ++updateCalls;
    updatedPosition = ScrollPosition();
    if (NumberOfCells() == 0 || contentLength <= 0) return;
    const long first = VirtualIndexAt(updatedPosition),
               last = VirtualIndexAt(updatedPosition + std::max(0.f, ViewportSize() - .01f));
    const auto out = std::ranges::stable_partition(visibleCells, [&](const VisibleCell& visibleCell) {
        return visibleCell.cell && visibleCell.virtualIndex >= first && visibleCell.virtualIndex <= last;
    });
    const std::vector<VisibleCell> leaving(out.begin(), out.end());
    visibleCells.erase(out.begin(), out.end());
    for (const VisibleCell& visibleCell : leaving) Recycle(visibleCell);
    for (long virtualIndex = first; virtualIndex <= last && call == updateCalls; ++virtualIndex)
        if (std::ranges::find(visibleCells, virtualIndex, &VisibleCell::virtualIndex) == visibleCells.end())
            ShowCell(virtualIndex);
    std::ranges::sort(visibleCells, {}, &VisibleCell::virtualIndex);
}

void RecyclingList::ShowCell(long virtualIndex) {
    const int index = DataIndexOf(virtualIndex);
    const long call = updateCalls;
    requestedIndex = index;
    ListCell* cell = source && sourceOwner ? source->GetCellView(*this, index, int(visibleCells.size())) : nullptr;
    requestedIndex = -1;
    if (!cell) return;
    if (call != updateCalls) return Recycle({virtualIndex, cell});
    cell->dataIndex = index;
    cell->cellIndex = int(visibleCells.size());
    const float from = StartOf(virtualIndex),
                size = float(cellStarts[size_t(index) + 1] - cellStarts[size_t(index)]) - spacing;
    Node& cellNode = *cell->node;
    if (cellNode.Parent() != &GetScrollView().Content()) cellNode.SetParent(&GetScrollView().Content());
    cellNode.SetAnchors(horizontal ? Vec2{0, 0} : Vec2{0, 1}, horizontal ? Vec2{0, 1} : Vec2{1, 1});
    if (horizontal)
        cellNode.SetOffsets({from, 0}, {from + size, 0});
    else
        cellNode.SetOffsets({0, -from - size}, {0, -from});
    cellNode.SetActive(true);
    visibleCells.push_back({virtualIndex, cell});
}

void RecyclingList::Recycle(const VisibleCell& visibleCell) {
    if (!visibleCell.cell) return;
    StopTweensWithin(*visibleCell.cell->node);
    visibleCell.cell->OnRecycled();
    visibleCell.cell->node->SetActive(false);
    freeCells[visibleCell.cell->cellIdentifier].push_back(visibleCell.cell);
}

// --- Scrolling

float RecyclingList::ScrollPosition() {
    const Vec2 position = GetScrollView().ContentPosition();
    return horizontal ? -position.x : position.y;
}

void RecyclingList::MoveContentTo(float position) {
    const Vec2 now = GetScrollView().ContentPosition();
    GetScrollView().SetContentPosition(horizontal ? Vec2{-position, now.y} : Vec2{now.x, position});
}

void RecyclingList::SetScrollPosition(float position) {
    jumpTween.Stop();
    MoveContentTo(looping ? position : std::clamp(position, 0.f, ScrollSize()));
}

void RecyclingList::OnScrolled() {
    FillViewport();
    if (snapping && !scroll->IsDragged() && !jumpTween.IsRunning() && Speed() > 0 && Speed() <= snapSpeedThreshold)
        Snap();
    scrolled();
}

float RecyclingList::ViewportSize() { return horizontal ? node->Size().x : node->Size().y; }
float RecyclingList::ScrollSize() { return std::max(0.f, contentLength - ViewportSize()); }
float RecyclingList::Speed() { return GetScrollView().Velocity().Length(); }

float RecyclingList::GetScrollPositionForDataIndex(int dataIndex) const {
    return float(cellStarts[size_t(std::clamp(dataIndex, 0, NumberOfCells()))]);
}

float RecyclingList::ScrollPositionOf(int dataIndex, const ListJump& jump) {
    const float start = GetScrollPositionForDataIndex(dataIndex);
    const float size = GetScrollPositionForDataIndex(dataIndex + 1) - start - (jump.useSpacing ? 0 : spacing);
    const float to = start + size * jump.cellOffset - ViewportSize() * jump.scrollerOffset;
    if (looping) return to + std::round((ScrollPosition() - to) / contentLength) * contentLength; // nearest repetition
    return std::clamp(to, 0.f, ScrollSize());
}

Tween RecyclingList::JumpToDataIndex(int dataIndex, ListJump jump) {
    if (dataIndex < 0 || dataIndex >= NumberOfCells()) return {};
    const float to = ScrollPositionOf(dataIndex, jump);
    GetScrollView().StopMovement();
    jumpTween.Stop();
    jumpTween = TweenValue(
        *this, [this] { return ScrollPosition(); }, [this](float position) { MoveContentTo(position); }, to,
        jump.timing);
    jumpPosition = to;
    jump.timing = {};
    repeatJump = [=, this] { JumpToDataIndex(dataIndex, jump); };
    return jumpTween;
}

int RecyclingList::MiddleDataIndex() {
    if (NumberOfCells() == 0 || contentLength <= 0) return -1;
    return DataIndexOf(VirtualIndexAt(ScrollPosition() + ViewportSize() / 2));
}

void RecyclingList::Snap() { SnapTo(MiddleDataIndex()); }

void RecyclingList::SnapTo(int dataIndex) {
    const int count = NumberOfCells();
    if (count == 0) return;
    if (looping) dataIndex = ((dataIndex % count) + count) % count;
    JumpToDataIndex(dataIndex, {.5f, .5f, false, {snapTime, Ease::OutCubic}});
}

} // namespace platform
