#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/motion/Curve.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/RecyclingList.h"

namespace client {

class CarouselScroller;

/// A card of a CarouselScroller. Cards with the same cell identifier stand in for each other.
class CarouselScrollerItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d) { ListCell::Describe(d); }

    /// Set by the owner of the strip; the card calls it when what it shows is out of date.
    std::function<void()> OnRefreshNeeded;
    platform::OpacityGroup& CanvasGroup() { return node->GetOrAdd<platform::OpacityGroup>(); }
};

/// What a CarouselScroller shows.
class ICarouselScrollerDelegate {
public:
    virtual ~ICarouselScrollerDelegate() = default;
    virtual int GetItemCount() = 0;
    /// Usually `scroller.RecycleOrCreateItem(template)`, filled in.
    virtual CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) = 0;
};

/// A strip of cards without ends. Markers in the layout say where a card may rest, how large and how clear it is there;
/// in between, cards are on their way from one marker to the next. The strip is dragged, runs on when it is let go, and
/// comes to rest with whole cards.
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
                        alphaCurve = platform::Ease::Linear; // to the next marker
        static void Describe(platform::Description& d);
        float Opacity() const;
    };

    static void Describe(platform::Description& d);

    /// The source belongs to the caller, and is forgotten when its owner is destroyed.
    void SetDelegate(ICarouselScrollerDelegate& source, const platform::Object& owner);
    /// Asks for all cards anew and shows the first one in the middle.
    void Reload();
    /// To the middle, or to the first place where a card rests.
    void ScrollToItem(int index, bool center, bool immediate);
    /// One card on, though the player does nothing. Whoever presses just then means the card that he has seen, and
    /// finds it there.
    void StepByItself();

    /// The card on the second marker, and the one in the middle.
    int ItemIndex() const;
    int MiddleIndex() const;
    /// An index that ran past an end, counted on from the other.
    int FixIndex(int index) const;

    /// A card like the template, which may have shown something else before.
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
    void Place(CarouselScrollerItem& card, int slot, float way) const;
    void RecycleItem(CarouselScrollerItem& card);
    void StartSnap(double to);
    void Snap(double seconds);
    int ItemCount() const { return owner && delegate ? delegate->GetItemCount() : 0; }
    int Middle() const { return int(itemPlacementMarkers.size()) / 2; }

    std::vector<PlacementMarker> itemPlacementMarkers;
    float scrollSpeed = 400;   // points of a drag that move the strip by one card
    float animDuration = .5f;  // seconds until it rests
    float animFlingSpeed = 20; // how much further it runs than its last movement
    platform::Curve animCurve = platform::Ease::OutCubic;

    ICarouselScrollerDelegate* delegate = nullptr;
    platform::Ref<const platform::Object> owner; // of the delegate
    Cards activeItems;
    std::map<std::string, std::deque<platform::Ref<CarouselScrollerItem>>> pooledItems; // by cell identifier

    double position = 0;
    std::optional<int> dragPointer;
    struct Snapping {
        double from, to, time;
    };
    std::optional<Snapping> snapping;
    double flingVelocity = 0; // of the last drag, in cards
    int cardBefore = 0;       // the last step by itself
    platform::Seconds steppedAt{-10};
};

} // namespace client
