#pragma once

#include "platform/input/PointerEvents.h"

#include <map>
#include <string>

namespace platform {

class Engine;
class ScreenKeyboard;

/// A raw touch, regardless of the nodes that handle it.
struct Touch {
    enum Phase { Began, Moved, Resting, Ended };
    int pointer;
    Vec2 position, movement;
    Phase phase;
};

/// Receives touches and keys from a window or a test, and dispatches them to the nodes in the input phase of a frame.
class Input {
public:
    explicit Input(Engine& engine);
    static Input& Get();

    // --- Raw input, in points of the screen from the lower left; handled in the next frame.
    void Press(int pointer, Vec2 position);
    void Move(int pointer, Vec2 position);
    void Release(int pointer);
    void TurnWheel(Vec2 position, float notches);
    void PressKey(Key key);
    /// Types a text, as a key press does. `latin` is the Latin letter on the same key, if the key types another script.
    void Type(std::string text, std::string latin = {});

    // --- Current state
    /// Returns the touches of this frame, including those that ended in it.
    const std::vector<Touch>& Touches() const { return touches; }
    bool IsAnyPointerDown() const;
    /// Returns the pointer's last event; null if there was none.
    const PointerEvent* LastEvent(int pointer) const;
    /// Returns the position of the last tap; none if the tap is older than `ago`.
    std::optional<Vec2> LastTapWithin(Seconds ago) const;
    /// Whether a touch has begun in this frame, and outside all of these nodes. Popups close when this is true.
    bool IsTouchedOutside(std::initializer_list<const Node*> nodes) const;
    /// Ignores taps for this time. Call this when the screen has changed, since the player may still mean to tap what
    /// was there before.
    void IgnoreTaps(Seconds duration);
    bool IsIgnoringTaps(std::optional<Vec2> position = {}) const;

    /// Sent before a press is dispatched. Used by carousels: if a carousel has just advanced by itself, it moves back,
    /// so that the press reaches the card that the player aimed at.
    Signal<Vec2> beforePress;
    /// Sent once per press of the back key.
    Signal<> backPressed;
    /// Sent once per press of the enter key, while no text field is being edited.
    Signal<> enterPressed;
    /// Sent when the enter key is pressed in the last field of a form, unless TextField::submitted has listeners.
    Signal<const Node&> formCompleted;

    Node* Selected() const { return selected.Get(); }
    void Select(Node* node);

    /// Distance in points that a finger must move before a drag starts.
    static constexpr float dragThreshold = 12;

private:
    friend class ScreenKeyboard;
    struct Pointer {
        PointerEvent event;
        bool isDown = false, mayClick = false;
        bool isIgnored = false;                               // pressed while taps were ignored
        Ref<Node> hoverHandler, releaseHandler, clickHandler; // nodes that receive the events
        long movedInFrame = 0;                                // number of the frame in which it last moved
    };

    void ProcessEvents();
    void HandlePress(int id, Vec2 position);
    void HandleMove(int id, Vec2 position);
    void HandleRelease(int id);
    void UpdateHover(Pointer& pointer, Node* under);
    void BeginDrag(Pointer& pointer);
    void Record(const PointerEvent& event, Touch::Phase phase);

    std::vector<std::function<void()>> pendingEvents;
    std::map<int, Pointer> pointers;
    std::vector<Touch> touches;
    Vec2 lastTap;
    Seconds lastTapTime{-1e9}, ignoreTapsCalledAt{-1e9}, ignoresTapsUntil{-1e9}, ignoreDuration{};
    Ref<Node> selected;
    Ref<ScreenKeyboard> keyboard;
};

} // namespace platform
