#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/Curve.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class CarouselScroller;

/// A card of a CarouselScroller. When a card leaves the screen, it is reused for another item with the same cell
/// identifier.
class CarouselScrollerItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) { ListCell::Describe(d); }

    /// Reloads the items of the scroller. Set by the owner of the scroller, for cards whose content is out of date.
    std::function<void()> OnRefreshNeeded;
    platform::OpacityGroup& CanvasGroup() { return node->GetOrAdd<platform::OpacityGroup>(); }
};

/// The data source of a CarouselScroller.
class ICarouselScrollerDelegate {
public:
    virtual ~ICarouselScrollerDelegate() = default;
    virtual int GetItemCount() = 0;
    /// Returns a card that shows the item. Usually created with `scroller.RecycleOrCreateItem(template)`.
    virtual CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) = 0;
};

/// An endless row of cards. The cards stop at the places in `itemPlacementMarkers`. The scroll position counts cards:
/// at position 3, the card with index 3 is at the second of these places.
class CarouselScroller : public platform::Component,
                         public platform::DragStartHandler,
                         public platform::DragHandler,
                         public platform::DragEndHandler {
public:
    struct PlacementMarker {
        platform::Ref<platform::Node> marker;
        platform::Curve positionCurve = platform::Ease::Linear, scaleCurve = platform::Ease::Linear,
                        alphaCurve = platform::Ease::Linear; // easing of each value between this marker and the next
        static void Describe(platform::Description& d);
        float Opacity() const;
    };

    static void Describe(platform::Description& d);

    /// Sets the data source, which the caller owns. The source is no longer used after `owner` is destroyed.
    void SetDelegate(ICarouselScrollerDelegate& source, const platform::Object& owner);
    /// Requests all cards from the data source again, and shows the first one in the middle.
    void Reload();
    /// Scrolls to a card. The card stops in the middle of the row if `center` is true, otherwise at the second of the
    /// `itemPlacementMarkers`.
    void ScrollToItem(int index, bool center, bool immediate);
    /// Scrolls to the next card. If the player presses the row within half a second, scrolls back, because the press
    /// was meant for the previous card.
    void AdvanceAutomatically();

    /// Returns the index of the card on the second marker. MiddleIndex returns the index of the card in the middle of
    /// the row.
    int ItemIndex() const;
    int MiddleIndex() const;
    /// Converts any whole number to the index of a card. After the last card, the row continues with the first one.
    int FixIndex(int index) const;

    /// Returns an unused card or a new copy of the template. A reused card still has its old content.
    CarouselScrollerItem& RecycleOrCreateItem(CarouselScrollerItem& itemTemplate);

    std::function<void()> OnScrolled, OnDragBegin, OnDragFinished;

    void OnDragStart(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;

private:
    using Cards = std::map<int, std::vector<platform::Ref<CarouselScrollerItem>>>; // key: index of the item

    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnPressing(platform::Vec2 screenPosition);
    void Render();
    void Place(CarouselScrollerItem& card, int slot, float progress) const;
    void RecycleItem(CarouselScrollerItem& card);
    void StartSnap(double to);
    void Snap(double seconds);
    int ItemCount() const { return owner && delegate ? delegate->GetItemCount() : 0; }
    int Middle() const { return int(itemPlacementMarkers.size()) / 2; }

    std::vector<PlacementMarker> itemPlacementMarkers;
    float scrollSpeed = 400;   // length of a drag that scrolls by one card, in points
    float animDuration = .5f;  // seconds that the row takes to reach a card, after a drag or with ScrollToItem
    float animFlingSpeed = 20; // distance to scroll on after a drag, as a multiple of the drag's last movement
    platform::Curve animCurve = platform::Ease::OutCubic;

    ICarouselScrollerDelegate* delegate = nullptr;
    platform::Ref<const platform::Object> owner; // owns `delegate`, which is used only while this object exists
    Cards activeItems;
    /// Unused cards, kept for reuse. The key is their `cellIdentifier`.
    std::map<std::string, std::deque<platform::Ref<CarouselScrollerItem>>> pooledItems;

    double position = 0;
    std::optional<int> dragPointer;
    struct Snapping {
        double from, to, time;
    };
    std::optional<Snapping> snapping;
    double flingVelocity = 0; // speed at the end of the last drag, in cards per frame
    int previousCard = 0;     // the card to return to if the player presses the row right after an automatic step
    platform::Seconds lastAutomaticStep{-10};
};

} // namespace client
