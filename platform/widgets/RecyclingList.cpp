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
        scroll->scrolled.Add(*this, &RecyclingList::Moved);
        scroll->dragStarted.Add(*this, [this] { jumping.Stop(); });
    }
    scroll->horizontal = horizontal;
    scroll->vertical = !horizontal;
    return *scroll;
}

void RecyclingList::OnCreated() { Scroll(); }

void RecyclingList::OnResized() {
    if (!source) return;
    if (settle && ScrollPosition() == settledAt) settle(); // the list was filled before it had its size
    ShowWhatIsInSight();
}

void RecyclingList::OnLateFrame() {
    if (source && ScrollPosition() != shownAt) Moved(); // code has moved the content
}

void RecyclingList::SetDataSource(ListDataSource* to, const Object& owner) {
    source = to;
    sourceOwner = &owner;
}

// --- The data

void RecyclingList::ReloadData(float scrollPositionFactor) {
    jumping.Stop();
    while (!shown.empty())
        for (const Shown& each : std::exchange(shown, {})) Recycle(each);
    const int count = source && sourceOwner ? std::max(0, source->GetNumberOfCells(*this)) : 0;
    starts.assign(1, paddingBefore);
    for (int i = 0; i < count; ++i)
        starts.push_back(starts.back() + std::max(0.f, source->GetCellViewSize(*this, i)) + spacing);
    total = float(starts.back()) + paddingAfter - (count > 0 && !looping ? spacing : 0);

    Node& content = Scroll().Content();
    scroll->isEndless = looping && count > 0;
    content.SetAnchors(horizontal ? Vec2{0, 0} : Vec2{0, 1}, horizontal ? Vec2{0, 1} : Vec2{1, 1});
    content.SetPivot(horizontal ? Vec2{0, .5f} : Vec2{.5f, 1});
    content.SetSizeDelta(horizontal ? Vec2{total, 0} : Vec2{0, total});
    settle = [=, this] {
        PutAt(ScrollSize() * scrollPositionFactor);
        settledAt = ScrollPosition();
    };
    settle();
    ShowWhatIsInSight();
}

ListCell& RecyclingList::GetCellView(const ListCell& cellTemplate) {
    auto& waiting = free[cellTemplate.cellIdentifier];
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
    for (const Shown& each : shown)
        if (each.cell && IndexOf(each.place) == dataIndex) return each.cell.Get();
    return nullptr;
}

std::vector<ListCell*> RecyclingList::VisibleCells() const {
    std::vector<ListCell*> cells;
    for (const Shown& each : shown)
        if (each.cell) cells.push_back(each.cell.Get());
    return cells;
}

void RecyclingList::RefreshVisibleCells() {
    for (ListCell* cell : VisibleCells()) cell->RefreshCellView();
}

// --- Visible cells. A place is the number of a cell; in a looping list it counts on beyond both ends.

int RecyclingList::IndexOf(long place) const {
    const long count = NumberOfCells();
    return int(((place % count) + count) % count);
}

float RecyclingList::StartOf(long place) const {
    const int index = IndexOf(place);
    return float(starts[size_t(index)] + double((place - index) / NumberOfCells()) * total);
}

long RecyclingList::PlaceAt(float position) const {
    const long round = looping ? long(std::floor(position / total)) : 0;
    const double inRound = position - double(round) * total;
    const long index = std::ranges::upper_bound(starts, inRound) - starts.begin() - 1;
    return round * NumberOfCells() + std::clamp(index, 0l, long(NumberOfCells()) - 1);
}

void RecyclingList::ShowWhatIsInSight() {
    // Callbacks may move or reload the list, which calls this again: then the inner call has shown everything.
    const long call = ++showCalls;
    shownAt = ScrollPosition();
    if (NumberOfCells() == 0 || total <= 0) return;
    const long first = PlaceAt(shownAt), last = PlaceAt(shownAt + std::max(0.f, ViewportSize() - .01f));
    const auto out = std::ranges::stable_partition(
        shown, [&](const Shown& each) { return each.cell && each.place >= first && each.place <= last; });
    const std::vector<Shown> leaving(out.begin(), out.end());
    shown.erase(out.begin(), out.end());
    for (const Shown& each : leaving) Recycle(each);
    for (long place = first; place <= last && call == showCalls; ++place)
        if (std::ranges::find(shown, place, &Shown::place) == shown.end()) Show(place);
    std::ranges::sort(shown, {}, &Shown::place);
}

void RecyclingList::Show(long place) {
    const int index = IndexOf(place);
    const long call = showCalls;
    requestedIndex = index;
    ListCell* cell = source && sourceOwner ? source->GetCellView(*this, index, int(shown.size())) : nullptr;
    requestedIndex = -1;
    if (!cell) return;
    if (call != showCalls) return Recycle({place, cell});
    cell->dataIndex = index;
    cell->cellIndex = int(shown.size());
    const float from = StartOf(place), size = float(starts[size_t(index) + 1] - starts[size_t(index)]) - spacing;
    Node& at = *cell->node;
    if (at.Parent() != &Scroll().Content()) at.SetParent(&Scroll().Content());
    at.SetAnchors(horizontal ? Vec2{0, 0} : Vec2{0, 1}, horizontal ? Vec2{0, 1} : Vec2{1, 1});
    if (horizontal)
        at.SetOffsets({from, 0}, {from + size, 0});
    else
        at.SetOffsets({0, -from - size}, {0, -from});
    at.SetActive(true);
    shown.push_back({place, cell});
}

void RecyclingList::Recycle(const Shown& each) {
    if (!each.cell) return;
    StopTweensWithin(*each.cell->node);
    each.cell->OnRecycled();
    each.cell->node->SetActive(false);
    free[each.cell->cellIdentifier].push_back(each.cell);
}

// --- Scrolling

float RecyclingList::ScrollPosition() {
    const Vec2 position = Scroll().ContentPosition();
    return horizontal ? -position.x : position.y;
}

void RecyclingList::PutAt(float position) {
    const Vec2 now = Scroll().ContentPosition();
    Scroll().SetContentPosition(horizontal ? Vec2{-position, now.y} : Vec2{now.x, position});
}

void RecyclingList::SetScrollPosition(float position) {
    jumping.Stop();
    PutAt(looping ? position : std::clamp(position, 0.f, ScrollSize()));
}

void RecyclingList::Moved() {
    ShowWhatIsInSight();
    if (snapping && !scroll->IsDragged() && !jumping.IsRunning() && Speed() > 0 && Speed() <= snapSpeedThreshold)
        Snap();
    scrolled();
}

float RecyclingList::ViewportSize() { return horizontal ? node->Size().x : node->Size().y; }
float RecyclingList::ScrollSize() { return std::max(0.f, total - ViewportSize()); }
float RecyclingList::Speed() { return Scroll().Velocity().Length(); }

float RecyclingList::GetScrollPositionForDataIndex(int dataIndex) const {
    return float(starts[size_t(std::clamp(dataIndex, 0, NumberOfCells()))]);
}

float RecyclingList::ScrollPositionOf(int dataIndex, const ListJump& jump) {
    const float start = GetScrollPositionForDataIndex(dataIndex);
    const float size = GetScrollPositionForDataIndex(dataIndex + 1) - start - (jump.useSpacing ? 0 : spacing);
    const float to = start + size * jump.cellOffset - ViewportSize() * jump.scrollerOffset;
    if (looping) return to + std::round((ScrollPosition() - to) / total) * total; // the shortest way
    return std::clamp(to, 0.f, ScrollSize());
}

Tween RecyclingList::JumpToDataIndex(int dataIndex, ListJump jump) {
    if (dataIndex < 0 || dataIndex >= NumberOfCells()) return {};
    const float to = ScrollPositionOf(dataIndex, jump);
    Scroll().StopMovement();
    jumping.Stop();
    jumping = TweenValue(
        *this, [this] { return ScrollPosition(); }, [this](float position) { PutAt(position); }, to, jump.timing);
    settledAt = to;
    jump.timing = {};
    settle = [=, this] { JumpToDataIndex(dataIndex, jump); };
    return jumping;
}

int RecyclingList::MiddleDataIndex() {
    if (NumberOfCells() == 0 || total <= 0) return -1;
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
