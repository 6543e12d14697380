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

ScrollView& RecyclingList::Scroll() {
    if (!scroll) {
        scroll = node->GetOrAdd<ScrollView>();
        scroll->scrolled.Add(*this, &RecyclingList::OnScrolled);
        scroll->dragStarted.Add(*this, [this] { jumpTween.Stop(); });
    }
    scroll->horizontal = horizontal;
    scroll->vertical = !horizontal;
    return *scroll;
}

void RecyclingList::OnCreated() { Scroll(); }

void RecyclingList::OnResized() {
    if (!source) return;
    // Repeats a jump that came before the list had its size.
    if (repeatJump && ScrollPosition() == jumpPosition) repeatJump();
    FillViewport();
}

void RecyclingList::OnLateFrame() {
    if (source && ScrollPosition() != updatedAt) OnScrolled(); // other code has moved the content
}

void RecyclingList::SetDataSource(ListDataSource* to, const Object& owner) {
    source = to;
    sourceOwner = &owner;
}

// --- The data

void RecyclingList::ReloadData(float scrollPositionFactor) {
    jumpTween.Stop();
    while (!visibleCells.empty())
        for (const VisibleCell& each : std::exchange(visibleCells, {})) Recycle(each);
    const int count = source && sourceOwner ? std::max(0, source->GetNumberOfCells(*this)) : 0;
    cellStarts.assign(1, paddingBefore);
    for (int i = 0; i < count; ++i)
        cellStarts.push_back(cellStarts.back() + std::max(0.f, source->GetCellViewSize(*this, i)) + spacing);
    contentLength = float(cellStarts.back()) + paddingAfter - (count > 0 && !looping ? spacing : 0);

    Node& content = Scroll().Content();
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
    auto& waiting = freeCells[cellTemplate.cellIdentifier];
    std::erase_if(waiting, [](const auto& cell) { return !cell; });
    if (waiting.empty()) {
        Node& copy = Copy(*cellTemplate.node, &Scroll().Content());
        return *copy.Get<ListCell>();
    }
    // Prefers the cell that showed the same data before: it may have nothing to update.
    auto best = std::ranges::find(waiting, requestedIndex, [](const auto& cell) { return cell->dataIndex; });
    if (best == waiting.end()) --best;
    const Ref<ListCell> cell = *best;
    waiting.erase(best);
    return *cell;
}

ListCell* RecyclingList::GetCellViewAtDataIndex(int dataIndex) const {
    for (const VisibleCell& each : visibleCells)
        if (each.cell && IndexOf(each.place) == dataIndex) return each.cell.Get();
    return nullptr;
}

std::vector<ListCell*> RecyclingList::VisibleCells() const {
    std::vector<ListCell*> cells;
    for (const VisibleCell& each : visibleCells)
        if (each.cell) cells.push_back(each.cell.Get());
    return cells;
}

void RecyclingList::RefreshVisibleCells() {
    for (ListCell* cell : VisibleCells()) cell->RefreshCellView();
}

// --- Visible cells. Each has a number, which in a looping list continues beyond both ends of the data.

int RecyclingList::IndexOf(long place) const {
    const long count = NumberOfCells();
    return int(((place % count) + count) % count);
}

float RecyclingList::StartOf(long place) const {
    const int index = IndexOf(place);
    return float(cellStarts[size_t(index)] + double((place - index) / NumberOfCells()) * contentLength);
}

long RecyclingList::PlaceAt(float position) const {
    const long round = looping ? long(std::floor(position / contentLength)) : 0;
    const double inRound = position - double(round) * contentLength;
    const long index = std::ranges::upper_bound(cellStarts, inRound) - cellStarts.begin() - 1;
    return round * NumberOfCells() + std::clamp(index, 0l, long(NumberOfCells()) - 1);
}

void RecyclingList::FillViewport() {
    // Callbacks may move or reload the list, which calls this again: then the inner call has shown everything.
    const long call = ++updateCalls;
    updatedAt = ScrollPosition();
    if (NumberOfCells() == 0 || contentLength <= 0) return;
    const long first = PlaceAt(updatedAt), last = PlaceAt(updatedAt + std::max(0.f, ViewportSize() - .01f));
    const auto out = std::ranges::stable_partition(
        visibleCells, [&](const VisibleCell& each) { return each.cell && each.place >= first && each.place <= last; });
    const std::vector<VisibleCell> leaving(out.begin(), out.end());
    visibleCells.erase(out.begin(), out.end());
    for (const VisibleCell& each : leaving) Recycle(each);
    for (long place = first; place <= last && call == updateCalls; ++place)
        if (std::ranges::find(visibleCells, place, &VisibleCell::place) == visibleCells.end()) ShowCell(place);
    std::ranges::sort(visibleCells, {}, &VisibleCell::place);
}

void RecyclingList::ShowCell(long place) {
    const int index = IndexOf(place);
    const long call = updateCalls;
    requestedIndex = index;
    ListCell* cell = source && sourceOwner ? source->GetCellView(*this, index, int(visibleCells.size())) : nullptr;
    requestedIndex = -1;
    if (!cell) return;
    if (call != updateCalls) return Recycle({place, cell});
    cell->dataIndex = index;
    cell->cellIndex = int(visibleCells.size());
    const float from = StartOf(place),
                size = float(cellStarts[size_t(index) + 1] - cellStarts[size_t(index)]) - spacing;
    Node& at = *cell->node;
    if (at.Parent() != &Scroll().Content()) at.SetParent(&Scroll().Content());
    at.SetAnchors(horizontal ? Vec2{0, 0} : Vec2{0, 1}, horizontal ? Vec2{0, 1} : Vec2{1, 1});
    if (horizontal)
        at.SetOffsets({from, 0}, {from + size, 0});
    else
        at.SetOffsets({0, -from - size}, {0, -from});
    at.SetActive(true);
    visibleCells.push_back({place, cell});
}

void RecyclingList::Recycle(const VisibleCell& each) {
    if (!each.cell) return;
    StopTweensWithin(*each.cell->node);
    each.cell->OnRecycled();
    each.cell->node->SetActive(false);
    freeCells[each.cell->cellIdentifier].push_back(each.cell);
}

// --- Scrolling

float RecyclingList::ScrollPosition() {
    const Vec2 position = Scroll().ContentPosition();
    return horizontal ? -position.x : position.y;
}

void RecyclingList::MoveContentTo(float position) {
    const Vec2 now = Scroll().ContentPosition();
    Scroll().SetContentPosition(horizontal ? Vec2{-position, now.y} : Vec2{now.x, position});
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
float RecyclingList::Speed() { return Scroll().Velocity().Length(); }

float RecyclingList::GetScrollPositionForDataIndex(int dataIndex) const {
    return float(cellStarts[size_t(std::clamp(dataIndex, 0, NumberOfCells()))]);
}

float RecyclingList::ScrollPositionOf(int dataIndex, const ListJump& jump) {
    const float start = GetScrollPositionForDataIndex(dataIndex);
    const float size = GetScrollPositionForDataIndex(dataIndex + 1) - start - (jump.useSpacing ? 0 : spacing);
    const float to = start + size * jump.cellOffset - ViewportSize() * jump.scrollerOffset;
    if (looping) return to + std::round((ScrollPosition() - to) / contentLength) * contentLength; // the shortest way
    return std::clamp(to, 0.f, ScrollSize());
}

Tween RecyclingList::JumpToDataIndex(int dataIndex, ListJump jump) {
    if (dataIndex < 0 || dataIndex >= NumberOfCells()) return {};
    const float to = ScrollPositionOf(dataIndex, jump);
    Scroll().StopMovement();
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
    return IndexOf(PlaceAt(ScrollPosition() + ViewportSize() / 2));
}

void RecyclingList::Snap() { SnapTo(MiddleDataIndex()); }

void RecyclingList::SnapTo(int dataIndex) {
    const int count = NumberOfCells();
    if (count == 0) return;
    if (looping) dataIndex = ((dataIndex % count) + count) % count;
    JumpToDataIndex(dataIndex, {.5f, .5f, false, {snapTime, Ease::OutCubic}});
}

} // namespace platform
