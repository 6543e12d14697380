#pragma once

#include "platform/input/PointerEvents.h"

#include <map>
#include <string>

namespace platform {

class Engine;
class ScreenKeyboard;

/// A finger on the screen, as it is, whatever the nodes under it make of it.
struct Touch {
    enum Phase { Began, Moved, Resting, Ended };
    int pointer;
    Vec2 position, movement;
    Phase phase;
};

/// Takes what fingers and keys do, from a window or from a test, and hands it to the nodes at the frame's moment for
/// input.
class Input {
public:
    explicit Input(Engine& engine);
    static Input& Get();

    // --- From outside, in points of the screen from the lower left; all of it waits for the next frame.
    void Press(int pointer, Vec2 position);
    void Move(int pointer, Vec2 position);
    void Release(int pointer);
    void TurnWheel(Vec2 position, float notches);
    void PressKey(Key key);
    /// `latin`: the letter at that key's place, where it writes another one.
    void Type(std::string text, std::string latin = {});

    // --- What is going on
    /// The touches of this frame, with the fingers that were lifted in it.
    const std::vector<Touch>& Touches() const { return touches; }
    bool IsAnythingHeld() const;
    /// None for a pointer that never touched.
    const PointerEvent* LastEvent(int pointer) const;
    /// Where something was tapped, unless that was longer ago.
    std::optional<Vec2> TappedSince(Seconds ago) const;
    /// Whether a finger has come down beside all of these in this frame: what lies open there closes then.
    bool IsTouchedBeside(std::initializer_list<const Node*> nodes) const;
    /// No tap counts for so long, nor does one that has begun: what lies under the finger has just changed, and the
    /// player meant what was there before. It begins when he can see it, with the next frame. A finger that stays down
    /// can drag afterwards. Where he has just tapped it lasts for half a second from that tap on: he may tap twice.
    void Rest(Seconds duration);
    bool IsResting(std::optional<Vec2> place = {}) const;

    /// Before anybody learns of it: whoever moves things by himself lets them rest there.
    Signal<Vec2> pressing;
    /// Once per press of the back key.
    Signal<> backPressed;
    /// Once per press of the enter key, while nothing is being typed.
    Signal<> enterPressed;
    /// The enter key in the last field of a form.
    Signal<const Node&> formFilled;

    Node* Selected() const { return selected.Get(); }
    void Select(Node* node);

    /// How many points a finger may tremble before it drags.
    static constexpr float dragThreshold = 12;

private:
    friend class ScreenKeyboard;
    struct Pointer {
        PointerEvent event;
        bool isDown = false, mayClick = false;
        bool isEarly = false;                 // came down while the input rested
        Ref<Node> entered, released, clicked; // who is told of it
        long movedAt = 0;                     // the frame of the last movement
    };

    void Work();
    void Down(int id, Vec2 position);
    void MoveTo(int id, Vec2 position);
    void Up(int id);
    void Enter(Pointer& pointer, Node* under);
    void BeginDrag(Pointer& pointer);
    void Record(const PointerEvent& event, Touch::Phase phase);

    std::vector<std::function<void()>> waiting;
    std::map<int, Pointer> pointers;
    std::vector<Touch> touches;
    Vec2 tapped;
    Seconds tappedAt{-1e9}, changedAt{-1e9}, restsUntil{-1e9}, nextRest{};
    Ref<Node> selected;
    Ref<ScreenKeyboard> keyboard;
};

} // namespace platform
