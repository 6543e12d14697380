#include "platform/input/Input.h"

#include "platform/input/Hits.h"
#include "platform/input/RecentInput.h"
#include "platform/input/ScreenKeyboard.h"
#include "platform/input/WheelHandler.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

namespace {

/// Finds the handlers of one kind of pointer event, and calls them. `H` is the interface of these handlers, and
/// `Listeners` is the signal in PointerEvents.
template <class H, void (H::*Call)(PointerEvent&), Signal<PointerEvent&> PointerEvents::* Listeners> struct EventKind {
    static bool IsHandledBy(Component& component) {
        if (!component.IsLive()) return false;
        const auto* events = dynamic_cast<PointerEvents*>(&component);
        return events ? !(events->*Listeners).IsEmpty() : dynamic_cast<H*>(&component) != nullptr;
    }
    static Node* HandlerAt(Node* from) {
        for (Node* at = from; at; at = at->Parent())
            for (Component* component : at->Components())
                if (IsHandledBy(*component)) return at;
        return nullptr;
    }
    static void Send(const Ref<Node>& to, PointerEvent& event) {
        if (!to) return;
        for (Component* component : to->Components()) {
            if (!IsHandledBy(*component)) continue;
            if (auto* events = dynamic_cast<PointerEvents*>(component))
                (events->*Listeners)(event);
            else
                MainLoop::Get().RunGuarded("a pointer handler", [&] { (dynamic_cast<H*>(component)->*Call)(event); });
        }
    }
};

using PointerDown = EventKind<PointerDownHandler, &PointerDownHandler::OnPointerDown, &PointerEvents::down>;
using PointerUp = EventKind<PointerUpHandler, &PointerUpHandler::OnPointerUp, &PointerEvents::up>;
using Click = EventKind<PointerClickHandler, &PointerClickHandler::OnPointerClick, &PointerEvents::click>;
using PointerEnter = EventKind<PointerEnterHandler, &PointerEnterHandler::OnPointerEnter, &PointerEvents::enter>;
using PointerLeave = EventKind<PointerLeaveHandler, &PointerLeaveHandler::OnPointerLeave, &PointerEvents::leave>;
using DragStart = EventKind<DragStartHandler, &DragStartHandler::OnDragStart, &PointerEvents::dragStart>;
using Drag = EventKind<DragHandler, &DragHandler::OnDrag, &PointerEvents::drag>;
using DragEnd = EventKind<DragEndHandler, &DragEndHandler::OnDragEnd, &PointerEvents::dragEnd>;

/// Returns the innermost of several handlers.
Node* Innermost(std::initializer_list<Node*> nodes) {
    Node* innermost = nullptr;
    for (Node* node : nodes)
        if (node && (!innermost || node->IsWithin(*innermost))) innermost = node;
    return innermost;
}

Node* FindDragHandler(Node* from) {
    return Innermost({Drag::HandlerAt(from), DragStart::HandlerAt(from), DragEnd::HandlerAt(from)});
}

constexpr Seconds never{-1e9};
Seconds lastInput = never;

} // namespace

bool HadInputWithin(Seconds ago) {
    const Seconds elapsed = MainLoop::Get().RealTime() - lastInput;
    return elapsed >= Seconds(0) && elapsed <= ago;
}

void RecordInput() { lastInput = MainLoop::Get().RealTime(); }
void ResetLastInput() { lastInput = never; }

bool PassDragToParent(PointerEvent& event, const Node& from) {
    Node* next = FindDragHandler(from.Parent());
    if (next) event.dragged = next;
    return next;
}

void PointerEvents::Describe(Description& d) {
    d.Event<&PointerEvents::down>("down");
    d.Event<&PointerEvents::up>("up");
    d.Event<&PointerEvents::click>("click");
    d.Event<&PointerEvents::enter>("enter");
    d.Event<&PointerEvents::leave>("leave");
    d.Event<&PointerEvents::dragStart>("dragStart");
    d.Event<&PointerEvents::drag>("drag");
    d.Event<&PointerEvents::dragEnd>("dragEnd");
}

Input::Input(Engine& engine) {
    ResetLastInput();
    engine.AddPhaseCallback(FramePhase::Input, [this](Seconds) { ProcessEvents(); });
}

Input& Input::Get() { return Engine::Get().Part<Input>(); }

void Input::Press(int pointer, Vec2 position) {
    RecordInput();
    pendingEvents.push_back([=, this] { HandlePress(pointer, position); });
}
void Input::Move(int pointer, Vec2 position) {
    pendingEvents.push_back([=, this] { HandleMove(pointer, position); });
}
void Input::TurnWheel(Vec2 position, float notches) {
    pendingEvents.push_back([=] {
        for (Node* at = TopNodeAt(position); at; at = at->Parent())
            for (Component* component : at->Components())
                if (auto* handler = dynamic_cast<WheelHandler*>(component);
                    handler && component->IsLive() && handler->OnWheel(position, notches))
                    return;
    });
}
void Input::Release(int pointer) {
    pendingEvents.push_back([=, this] { HandleRelease(pointer); });
}

void Input::PressKey(Key key) {
    RecordInput();
    pendingEvents.push_back([=, this] {
        if (key == Key::Back)
            backPressed();
        else if (keyboard)
            keyboard->OnKey(key);
        else if (auto* handler = selected ? selected->Get<TypingHandler>() : nullptr)
            handler->OnKey(key);
        else if (key == Key::Enter)
            enterPressed();
    });
}

void Input::Type(std::string text, std::string latin) {
    RecordInput();
    pendingEvents.push_back([this, text = std::move(text), latin = std::move(latin)] {
        if (keyboard)
            keyboard->OnTyped(text);
        else if (auto* handler = selected ? selected->Get<TypingHandler>() : nullptr)
            handler->OnTyped(latin.empty() || !handler->TakesLatinLetters() ? text : latin);
    });
}

bool Input::IsAnyPointerDown() const {
    return std::ranges::any_of(pointers, [](const auto& entry) { return entry.second.isDown; });
}

std::optional<Vec2> Input::LastTapWithin(Seconds ago) const {
    return MainLoop::Get().RealTime() - lastTapTime <= ago ? std::optional(lastTap) : std::nullopt;
}

void Input::IgnoreTaps(Seconds duration) {
    ignoreDuration = std::max(ignoreDuration, duration);
    ignoreTapsCalledAt = MainLoop::Get().RealTime();
    for (auto& [id, pointer] : pointers) pointer.mayClick = false;
}

bool Input::IsIgnoringTaps(std::optional<Vec2> position) const {
    constexpr Seconds doubleTap{.5};
    constexpr float sameButtonDistance = 40;
    const auto lastTapPosition = LastTapWithin(doubleTap);
    const bool isDoubleTap = position && lastTapPosition && ignoreTapsCalledAt >= lastTapTime &&
                             (*position - *lastTapPosition).Length() < sameButtonDistance;
    return isDoubleTap || ignoreDuration > Seconds(0) || MainLoop::Get().RealTime() < ignoresTapsUntil;
}

bool Input::IsTouchedOutside(std::initializer_list<const Node*> nodes) const {
    return std::ranges::any_of(touches, [&](const Touch& touch) {
        const auto* event = LastEvent(touch.pointer);
        const Node* under = event ? event->under.Get() : nullptr;
        return touch.phase == Touch::Began &&
               !(under && std::ranges::any_of(nodes, [&](const Node* node) { return under->IsWithin(*node); }));
    });
}

const PointerEvent* Input::LastEvent(int pointer) const {
    const auto found = pointers.find(pointer);
    return found == pointers.end() ? nullptr : &found->second.event;
}

void Input::Select(Node* node) {
    if (selected == node) return;
    const Ref previous = std::exchange(selected, node);
    const auto notify = [](const Ref<Node>& target, bool isSelected) {
        if (auto* handler = target ? target->Get<TypingHandler>() : nullptr) handler->OnSelected(isSelected);
    };
    notify(previous, false);
    notify(selected, true);
}

void Input::ProcessEvents() {
    std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Ended; });
    for (Touch& touch : touches) touch = {touch.pointer, touch.position, {}, Touch::Resting};
    if (const Seconds duration = std::exchange(ignoreDuration, {}); duration > Seconds(0))
        ignoresTapsUntil = std::max(ignoresTapsUntil, MainLoop::Get().RealTime() + duration);
    for (auto& event : std::exchange(pendingEvents, {})) MainLoop::Get().RunGuarded("input", event);
}

void Input::Record(const PointerEvent& event, Touch::Phase phase) {
    auto touch = std::ranges::find(touches, event.pointer, &Touch::pointer);
    if (touch == touches.end() || phase == Touch::Began) {
        touches.push_back({event.pointer, event.position, {}, phase});
        return;
    }
    if (phase == Touch::Moved) touch->movement += event.position - touch->position;
    if (phase == Touch::Ended || touch->phase != Touch::Began) touch->phase = phase;
    touch->position = event.position;
}

void Input::HandlePress(int id, Vec2 position) {
    if (pointers[id].isDown) HandleRelease(id);
    Pointer& pointer = pointers[id] = {};
    if ((pointer.isIgnored = IsIgnoringTaps(position))) return;
    PointerEvent& event = pointer.event;
    event = {.pointer = id, .position = position, .pressPosition = position};
    pointer.isDown = pointer.mayClick = true;
    Record(event, Touch::Began);
    beforePress(position);

    Node* under = TopNodeAt(position);
    event.under = under;
    pointer.clickHandler = Click::HandlerAt(under);
    pointer.releaseHandler = PointerUp::HandlerAt(under);
    event.pressed =
        Innermost({PointerDown::HandlerAt(under), pointer.clickHandler.Get(), pointer.releaseHandler.Get()});
    event.dragged = FindDragHandler(under);
    if (selected && !(under && under->IsWithin(*selected))) Select(nullptr);
    UpdateHover(pointer, under);
    PointerDown::Send(PointerDown::HandlerAt(under), event);
}

void Input::HandleMove(int id, Vec2 position) {
    const auto found = pointers.find(id);
    if (found != pointers.end() && found->second.isIgnored && !IsIgnoringTaps(position)) {
        HandlePress(id, position);
        found->second.mayClick = false;
    }
    if (found == pointers.end() || !found->second.isDown) return;
    Pointer& pointer = found->second;
    PointerEvent& event = pointer.event;
    event.movement = position - event.position;
    if (event.movement == Vec2()) return;
    event.position = position;
    pointer.movedInFrame = MainLoop::Get().FrameCount();
    Record(event, Touch::Moved);

    Node* under = event.isDragging ? TopNodeExactlyAt(position) : TopNodeAt(position);
    event.under = under;
    UpdateHover(pointer, under);
    if (!event.isDragging && event.dragged &&
        (!event.hasDragThreshold || (position - event.pressPosition).Length() > dragThreshold))
        BeginDrag(pointer);
    if (event.isDragging) Drag::Send(event.dragged, event);
}

void Input::BeginDrag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    event.isDragging = true;
    pointer.mayClick = false;
    if (event.pressed != event.dragged) { // the drag belongs to another node, such as the list around a pressed button
        PointerUp::Send(std::exchange(pointer.releaseHandler, {}), event);
        event.pressed = nullptr;
    }
    // Repeats while a handler passes the drag on to an ancestor.
    for (Ref<Node> dragHandler; dragHandler != event.dragged;) {
        dragHandler = event.dragged;
        DragStart::Send(dragHandler, event);
    }
}

void Input::HandleRelease(int id) {
    const auto found = pointers.find(id);
    if (found != pointers.end()) found->second.isIgnored = false;
    if (found == pointers.end() || !found->second.isDown) return;
    Pointer& pointer = found->second;
    PointerEvent& event = pointer.event;
    pointer.isDown = false;
    if (MainLoop::Get().FrameCount() > pointer.movedInFrame + 1) event.movement = {}; // the finger had already stopped
    Record(event, Touch::Ended);

    PointerUp::Send(pointer.releaseHandler, event);
    if (pointer.mayClick && pointer.clickHandler &&
        pointer.clickHandler == Click::HandlerAt(TopNodeAt(event.position))) {
        lastTap = event.position;
        lastTapTime = MainLoop::Get().RealTime();
        Click::Send(pointer.clickHandler, event);
    }
    if (event.isDragging) {
        DragEnd::Send(event.dragged, event);
        event.isDragging = false;
    }
    UpdateHover(pointer, nullptr);
}

void Input::UpdateHover(Pointer& pointer, Node* under) {
    Node* hovered = Innermost({PointerEnter::HandlerAt(under), PointerLeave::HandlerAt(under)});
    if (pointer.hoverHandler == hovered) return;
    PointerLeave::Send(std::exchange(pointer.hoverHandler, hovered), pointer.event);
    PointerEnter::Send(pointer.hoverHandler, pointer.event);
}

} // namespace platform
