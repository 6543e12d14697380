#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/Curve.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class CarouselScroller;

/// A card of a CarouselScroller. Cards with the same cell identifier are reused for each other.
class CarouselScrollerItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) { ListCell::Describe(d); }

    /// Set by the owner of the scroller. The card calls it when its content is out of date.
    std::function<void()> OnRefreshNeeded;
    platform::OpacityGroup& CanvasGroup() { return node->GetOrAdd<platform::OpacityGroup>(); }
};

/// The data source of a CarouselScroller.
class ICarouselScrollerDelegate {
public:
    virtual ~ICarouselScrollerDelegate() = default;
    virtual int GetItemCount() = 0;
    /// Returns a filled card, usually from `scroller.RecycleOrCreateItem(template)`.
    virtual CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) = 0;
};

/// An endless row of cards. Markers in the layout define where cards rest, with their size and opacity; while
/// scrolling, each card moves from one marker to the next. After a drag the row runs on and snaps to whole cards.
///
/// Its position is counted in cards. At a whole number p, card p rests on the second marker.
class CarouselScroller : public platform::Component,
                         public platform::DragStartHandler,
                         public platform::DragHandler,
                         public platform::DragEndHandler {
public:
    struct PlacementMarker {
        platform::Ref<platform::Node> marker;
        platform::Curve positionCurve = platform::Ease::Linear, scaleCurve = platform::Ease::Linear,
                        alphaCurve = platform::Ease::Linear; // for the movement to the next marker
        static void Describe(platform::Description& d);
        float Opacity() const;
    };

    static void Describe(platform::Description& d);

    /// The caller owns the source. It is no longer used once `owner` is destroyed.
    void SetDelegate(ICarouselScrollerDelegate& source, const platform::Object& owner);
    /// Requests all cards again and shows the first one in the middle.
    void Reload();
    /// Scrolls a card to the middle, or to the first position where a card rests.
    void ScrollToItem(int index, bool center, bool immediate);
    /// Scrolls to the next card automatically. If the player presses a card directly afterwards, the press was meant
    /// for the previous card, so this scrolls back.
    void AdvanceAutomatically();

    /// Return the card on the second marker, and the one in the middle.
    int ItemIndex() const;
    int MiddleIndex() const;
    /// Wraps an index around at both ends.
    int FixIndex(int index) const;

    /// Returns a copy of the template. It may be reused and still hold old content.
    CarouselScrollerItem& RecycleOrCreateItem(CarouselScrollerItem& itemTemplate);

    std::function<void()> OnScrolled, OnDragBegin, OnDragFinished;

    void OnDragStart(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;

private:
    using Cards = std::map<int, std::vector<platform::Ref<CarouselScrollerItem>>>; // by data index

    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnPressing(platform::Vec2 at);
    void Render();
    void Place(CarouselScrollerItem& card, int slot, float progress) const;
    void RecycleItem(CarouselScrollerItem& card);
    void StartSnap(double to);
    void Snap(double seconds);
    int ItemCount() const { return owner && delegate ? delegate->GetItemCount() : 0; }
    int Middle() const { return int(itemPlacementMarkers.size()) / 2; }

    std::vector<PlacementMarker> itemPlacementMarkers;
    float scrollSpeed = 400;   // points of a drag that scroll by one card
    float animDuration = .5f;  // seconds until it has snapped
    float animFlingSpeed = 20; // cards scrolled after a drag, per card in its last frame
    platform::Curve animCurve = platform::Ease::OutCubic;

    ICarouselScrollerDelegate* delegate = nullptr;
    platform::Ref<const platform::Object> owner; // owner of the delegate
    Cards activeItems;
    std::map<std::string, std::deque<platform::Ref<CarouselScrollerItem>>> pooledItems; // unused, by cell identifier

    double position = 0;
    std::optional<int> dragPointer;
    struct Snapping {
        double from, to, time;
    };
    std::optional<Snapping> snapping;
    double flingVelocity = 0; // cards per frame at the end of the last drag
    int previousCard = 0;     // card before the last automatic step
    platform::Seconds lastAutomaticStep{-10};
};

} // namespace client
