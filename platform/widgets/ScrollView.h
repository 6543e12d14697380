#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/input/WheelHandler.h"
#include "platform/motion/Tween.h"

namespace platform {

class ScrollView : public Component,
                   public DragStartHandler,
                   public DragHandler,
                   public DragEndHandler,
                   public WheelHandler {
public:
    static void Describe(Description& d);

    /// The node that is scrolled, a child of this node. It is created if the layout has none.
    Ref<Node> content;
    bool horizontal = false, vertical = true;
    /// Whether the player can scroll without reaching an end, as in a list that repeats its items.
    bool isEndless = false;

    Node& Content();
    Vec2 ContentPosition() { return Content().AnchoredPosition(); }
    void SetContentPosition(Vec2 position);
    /// Returns how far the content is scrolled, as fractions of the scroll range. x is 0 at the left end, and y is 0 at
    /// the lower end.
    Vec2 NormalizedPosition();
    void SetNormalizedPosition(Vec2 share);

    bool IsDragged() const { return isDragged; }
    /// Returns the speed of the content in units per second, during a drag and while the content keeps moving
    /// afterwards.
    Vec2 Velocity() const { return velocity; }
    void StopMovement();

    Signal<> scrolled, dragStarted, dragEnded;

    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    bool OnWheel(Vec2 mouse, float notches) override;

private:
    struct Sample {
        Seconds time;
        Vec2 position;
    };
    void OnCreated() override;
    void OnDisabled() override;

    Vec2 RestrictToAxes(Vec2 offset) const { return {horizontal ? offset.x : 0, vertical ? offset.y : 0}; }
    Vec2 OverscrollAt(Vec2 position);
    void MoveContent(Vec2 position);
    void StartMomentum();

    bool isDragged = false;
    int pointer = 0;
    Vec2 lastFingerPosition, unboundedPosition; // unboundedPosition: the position if the content had no limits
    // Last position that this class has set; if the content is elsewhere, other code has moved it.
    Vec2 lastPosition;
    Vec2 velocity;
    std::vector<Sample> samples;
    Tween momentum;
};

} // namespace platform
