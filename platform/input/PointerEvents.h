#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace platform {

/// What a finger (or the mouse) does, in points of the screen from the lower left.
struct PointerEvent {
    int pointer = 0;
    Vec2 position, pressPosition;
    Vec2 movement;     ///< since the last event; at the end of a drag its last movement
    Ref<Node> under;   ///< the topmost node there
    Ref<Node> pressed; ///< who took the press
    Ref<Node> dragged; ///< who takes the drag, if anybody would
    bool isDragging = false;
    /// Switched off while the press is handled, the first movement begins the drag.
    bool hasDragThreshold = true;
};

/// A component that can be touched within its node's rectangle, so that what lies behind is not.
struct TouchTarget {
    virtual ~TouchTarget() = default;
    /// Asked also while the component is switched off.
    virtual bool CatchesTouches() const { return true; }
    /// The mouse shows a hand there.
    virtual bool InvitesTouches() const { return false; }
};

// --- What a component implements to be told. Each kind goes to the nearest node that handles it, at or above the one
// that was touched, and to nobody above that. Releases and drags stay with the node where they began.

struct PointerDownHandler : virtual TouchTarget {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler : virtual TouchTarget {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
/// Pressed and released in the same place without a drag in between.
struct PointerClickHandler : virtual TouchTarget {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
/// A finger that is down came over the node: pressed there, or slid in from elsewhere.
struct PointerEnterHandler : virtual TouchTarget {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerLeaveHandler : virtual TouchTarget {
    virtual void OnPointerLeave(PointerEvent& event) = 0;
};
struct DragStartHandler : virtual TouchTarget {
    virtual void OnDragStart(PointerEvent& event) = 0;
};
struct DragHandler : virtual TouchTarget {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct DragEndHandler : virtual TouchTarget {
    virtual void OnDragEnd(PointerEvent& event) = 0;
};

enum class Key { Back, Enter, NewLine, Backspace, Delete, Left, Right, Home, End, MarkAll };

/// For the one selected node, which typed keys go to.
struct TypingHandler {
    virtual ~TypingHandler() = default;
    virtual void OnSelected(bool selected) = 0;
    virtual void OnKey(Key key) = 0;
    virtual void OnTyped(const std::string& text) = 0;
    /// Whether it takes Latin letters also from keys that write others, by their place on the keyboard.
    virtual bool TakesLatinLetters() const { return false; }
};

/// Tells touches to handlers that come from outside. A kind nobody listens to counts as not handled.
class PointerEvents : public Component, public virtual TouchTarget {
public:
    static void Describe(Description& d);

    Signal<PointerEvent&> down, up, click, enter, leave, dragStart, drag, dragEnd;
};

/// Lets touches through its subtree while a condition holds.
class TouchFilter : public Component {
public:
    std::function<bool()> letsThrough;
};

/// Called as a drag starts: leaves it to the next node above that handles drags. Whether there is one.
bool PassDragOn(PointerEvent& event, const Node& from);

} // namespace platform
