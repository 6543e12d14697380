#include "ui/widgets/CarouselScroller.h"

#include "platform/core/MainLoop.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "platform/scene/Description.h"

namespace client {

using platform::Node;
using platform::Ref;

namespace {
/// A press within this time after an automatic step was meant for the previous card, so the step is undone.
constexpr platform::Seconds accidentalPressTime(.5);
} // namespace

void CarouselScroller::PlacementMarker::Describe(platform::Description& d) {
    d.Bind<&PlacementMarker::marker>();
    d.Optional<&PlacementMarker::positionCurve, &PlacementMarker::scaleCurve, &PlacementMarker::alphaCurve>();
}

float CarouselScroller::PlacementMarker::Opacity() const {
    const auto* group = marker->Get<platform::OpacityGroup>();
    return group ? group->opacity : 1;
}

void CarouselScroller::Describe(platform::Description& d) {
    d.Bind<&CarouselScroller::itemPlacementMarkers>();
    d.Optional<&CarouselScroller::scrollSpeed, &CarouselScroller::animDuration, &CarouselScroller::animFlingSpeed,
               &CarouselScroller::animCurve>();
}

void CarouselScroller::SetDelegate(ICarouselScrollerDelegate& source, const platform::Object& sourceOwner) {
    delegate = &source;
    owner = sourceOwner;
}

// --- Positions

int CarouselScroller::FixIndex(int index) const {
    const int count = ItemCount();
    return count > 0 ? (index % count + count) % count : index;
}

int CarouselScroller::ItemIndex() const { return FixIndex(int(std::nearbyint(position))); }
int CarouselScroller::MiddleIndex() const { return FixIndex(int(std::nearbyint(position)) - 1 + Middle()); }

void CarouselScroller::Reload() {
    for (const auto& [index, cards] : std::exchange(activeItems, {}))
        for (const auto& card : cards)
            if (card) RecycleItem(*card);
    snapping.reset();
    position = 1 - Middle();
    Render();
    for (const auto& [identifier, cards] : pooledItems)
        for (const auto& card : cards)
            if (card) card->node->SetActive(false); // deactivates the cards that Render() has not reused
}

void CarouselScroller::ScrollToItem(int index, bool center, bool immediate) {
    const int target = index + (center ? 1 - Middle() : 0);
    if (!immediate) return StartSnap(target);
    snapping.reset();
    position = target;
    Render();
}

// --- Cards

void CarouselScroller::Render() {
    const int count = ItemCount(), markers = int(itemPlacementMarkers.size());
    if (count < 1 || markers < 2) return;
    position -= std::floor(position / count) * count;
    const int first = int(std::floor(position));
    // Each card is placed between two markers. `progress` is how far the card has moved from the first marker to the
    // second, from 0 to 1.
    const float progress = 1 - float(position - first);

    Cards placed;
    std::vector<std::pair<int, Node*>> byDistance; // cards with their distances from the middle
    for (int slot = 0; slot + 1 < markers; ++slot) {
        const int index = FixIndex(first + slot);
        auto& visibleCards = activeItems[index];
        std::erase_if(visibleCards, [](const auto& card) { return !card; });
        Ref<CarouselScrollerItem> card;
        if (visibleCards.empty()) {
            card = delegate->GetItem(*this, index);
        } else {
            card = visibleCards.front();
            visibleCards.erase(visibleCards.begin());
        }
        card->dataIndex = index;
        Place(*card, slot, progress);
        byDistance.emplace_back(std::abs(Middle() - int(std::nearbyint(float(slot) + progress))), card->node.Get());
        placed[index].push_back(card);
    }
    for (const auto& [index, cards] : std::exchange(activeItems, std::move(placed)))
        for (const auto& card : cards)
            if (card) RecycleItem(*card);

    // Cards near the middle are drawn above those further away.
    std::ranges::stable_sort(byDistance, std::greater(), &std::pair<int, Node*>::first);
    for (int i = 0; i < int(byDistance.size()); ++i) byDistance[i].second->SetSiblingIndex(i);
    if (OnScrolled) OnScrolled();
}

void CarouselScroller::Place(CarouselScrollerItem& card, int slot, float progress) const {
    const PlacementMarker &from = itemPlacementMarkers[slot], &to = itemPlacementMarkers[slot + 1];
    const auto easedProgress = [progress](const platform::Curve& curve) {
        return std::clamp(float(curve.At(progress)), 0.f, 1.f);
    };
    const auto mix = [](auto a, auto b, float share) { return a + (b - a) * share; };
    card.node->SetAnchoredPosition(
        mix(from.marker->AnchoredPosition(), to.marker->AnchoredPosition(), easedProgress(from.positionCurve)));
    card.node->SetScale(mix(from.marker->Scale(), to.marker->Scale(), easedProgress(from.scaleCurve)));
    card.CanvasGroup().opacity = mix(from.Opacity(), to.Opacity(), easedProgress(from.alphaCurve));
}

void CarouselScroller::RecycleItem(CarouselScrollerItem& card) {
    auto& group = card.CanvasGroup();
    group.opacity = 0;
    group.interactable = group.blocksTouches = false;
    pooledItems[card.cellIdentifier].push_back(card);
}

CarouselScrollerItem& CarouselScroller::RecycleOrCreateItem(CarouselScrollerItem& itemTemplate) {
    Ref<CarouselScrollerItem> card;
    for (auto& pool = pooledItems[itemTemplate.cellIdentifier]; !card && !pool.empty(); pool.pop_front())
        card = pool.front(); // the card that has been unused for the longest time
    if (!card) card = Copy(*itemTemplate.node, node.Get()).Get<CarouselScrollerItem>();
    auto& group = card->CanvasGroup();
    group.opacity = 1;
    group.interactable = group.blocksTouches = true;
    card->node->SetActive(true);
    return *card;
}

// --- Moving

void CarouselScroller::OnFirstFrame() { platform::Input::Get().beforePress.Add(*this, &CarouselScroller::OnPressing); }

void CarouselScroller::AdvanceAutomatically() {
    lastAutomaticStep = platform::MainLoop::Get().RealTime();
    previousCard = ItemIndex();
    ScrollToItem(previousCard + 1, false, false);
}

void CarouselScroller::OnPressing(platform::Vec2 screenPosition) {
    if (platform::MainLoop::Get().RealTime() - std::exchange(lastAutomaticStep, platform::Seconds(-10)) >
        accidentalPressTime)
        return;
    const Node* touchedNode = platform::TopNodeAt(screenPosition);
    if (touchedNode && touchedNode->IsWithin(*node)) ScrollToItem(previousCard, false, true);
}

void CarouselScroller::OnDragStart(platform::PointerEvent& event) {
    const platform::Vec2 dragged = event.position - event.pressPosition;
    // A vertical drag is passed to the parent, which scrolls the page.
    if (dragPointer || (std::abs(dragged.y) > std::abs(dragged.x) && PassDragToParent(event, *node))) return;
    dragPointer = event.pointer;
    if (OnDragBegin) OnDragBegin();
}

void CarouselScroller::OnDrag(platform::PointerEvent& event) {
    if (dragPointer != event.pointer) return;
    position -= event.movement.x / scrollSpeed;
    Render();
}

void CarouselScroller::OnDragEnd(platform::PointerEvent& event) {
    if (dragPointer != event.pointer) return;
    dragPointer.reset();
    const double lastStep = event.movement.x / scrollSpeed;
    flingVelocity = std::abs(lastStep);
    StartSnap(std::nearbyint(position - lastStep * animFlingSpeed));
    Snap(platform::MainLoop::Get().FrameDelta().count());
    if (OnDragFinished) OnDragFinished();
}

/// Ends the drag, since a hidden scroller is not notified when the finger is lifted.
void CarouselScroller::OnDisabled() {
    if (std::exchange(dragPointer, {})) StartSnap(std::nearbyint(position));
}

void CarouselScroller::StartSnap(double to) { snapping = {position, to, 0}; }

void CarouselScroller::OnFrame() {
    if (snapping) Snap(platform::MainLoop::Get().FrameDelta().count());
}

void CarouselScroller::Snap(double seconds) {
    snapping->time += seconds;
    const double progress = snapping->time / animDuration;
    if (progress >= 1) {
        position = snapping->to;
        snapping.reset();
        return Render();
    }
    const double wholeCard = std::trunc(position);
    position = snapping->from + (snapping->to - snapping->from) * std::clamp(animCurve.At(progress), 0., 1.);
    // Keeps the row at least `minDistance` away from `wholeCard`. This distance shrinks until the animation ends, so
    // that the row does not seem to stop too early.
    if (const double minDistance = flingVelocity * (1 - progress); std::abs(position - wholeCard) < minDistance)
        position = wholeCard + minDistance;
    Render();
}

} // namespace client
