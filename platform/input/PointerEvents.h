#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace platform {

/// A touch or mouse event, in points of the screen from the lower left.
struct PointerEvent {
    int pointer = 0;
    Vec2 position, pressPosition;
    /// Movement since the previous event. When a drag ends, this is the last movement of the finger; 0 if the finger
    /// had stopped.
    Vec2 movement;
    Ref<Node> under;   ///< topmost node at `position`
    Ref<Node> pressed; ///< node that handles the press
    Ref<Node> dragged; ///< node that handles the drag, if any
    bool isDragging = false;
    /// Whether a drag begins only after the pointer has moved a certain distance. A component that handles the press
    /// can set this to false.
    bool hasDragThreshold = true;
};

/// A component that catches touches within its node's rectangle, so that nodes behind it get none.
struct TouchTarget {
    virtual ~TouchTarget() = default;
    /// Whether the component catches touches. This applies even while it is disabled.
    virtual bool CatchesTouches() const { return true; }
    /// Whether a tap on the component has an effect. If so, the mouse cursor becomes a hand over it, and a tap just
    /// beside a very small component counts too.
    virtual bool ReactsToTaps() const { return false; }
};

// --- Event handlers. An event goes only to the touched node, or to its nearest ancestor that handles this kind of
// event. Releases and drags stay with the node where they began.

struct PointerDownHandler : virtual TouchTarget {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler : virtual TouchTarget {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
/// Handles taps: touches that are pressed and released on the node, without a drag in between.
struct PointerClickHandler : virtual TouchTarget {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
/// Handles touches that enter the node, by a press or by sliding in.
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

enum class Key { Back, Enter, NewLine, Backspace, Delete, Left, Right, Home, End, SelectAll };

/// Receives typed keys while its node is selected.
struct TypingHandler {
    virtual ~TypingHandler() = default;
    virtual void OnSelected(bool selected) = 0;
    virtual void OnKey(Key key) = 0;
    virtual void OnTyped(const std::string& text) = 0;
    /// Whether keys type Latin letters even if the keyboard layout uses another script, such as Cyrillic.
    virtual bool TakesLatinLetters() const { return false; }
};

/// Sends pointer events as signals. Events whose signal has no listeners go to the next ancestor that handles them.
class PointerEvents : public Component, public virtual TouchTarget {
public:
    static void Describe(Description& d);

    Signal<PointerEvent&> down, up, click, enter, leave, dragStart, drag, dragEnd;
};

/// While `letsThrough` returns true, the node and its descendants catch no touches, so touches reach what lies behind
/// them.
class TouchFilter : public Component {
public:
    std::function<bool()> letsThrough;
};

/// Passes a drag to the next ancestor that handles drags. Called by a node's handler when the drag starts. Returns
/// whether there is such an ancestor.
bool PassDragToParent(PointerEvent& event, const Node& from);

} // namespace platform
