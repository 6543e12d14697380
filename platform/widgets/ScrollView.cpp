#include "platform/widgets/ScrollView.h"

#include "platform/draw/FadingEdges.h"
#include "platform/input/Input.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace platform {

using namespace std::chrono_literals;

namespace {

constexpr Seconds runOnTime = 1.2s, comeBackTime = .35s;
constexpr float perNotch = 160;
constexpr Seconds memory = .1s; // a finger that rested for this time has no speed

/// The further the content is pulled past its end, the less it follows, and never by more than the size of the window.
float Stretched(float past, float size) {
    if (size <= 0) return 0;
    return std::copysign((1 - 1 / (std::abs(past) * .55f / size + 1)) * size, past);
}

/// Returns how far the content is from its resting place. There it covers the window or, if it is smaller, begins where
/// the window begins.
float DistanceFromBounds(float low, float high, float windowLow, float windowHigh, bool beginsAtTop) {
    float by = 0;
    if (high - low <= windowHigh - windowLow)
        by = beginsAtTop ? high - windowHigh : low - windowLow;
    else if (low > windowLow)
        by = low - windowLow;
    else if (high < windowHigh)
        by = high - windowHigh;
    return std::abs(by) < .01f ? 0 : by; // ignores rounding errors
}

} // namespace

void ScrollView::Describe(Description& d) {
    d.Optional<&ScrollView::content, &ScrollView::horizontal, &ScrollView::vertical>();
    d.Event<&ScrollView::scrolled>("scrolled");
    d.Event<&ScrollView::dragStarted>("dragStart");
    d.Event<&ScrollView::dragEnded>("dragEnd");
}

void ScrollView::OnCreated() {
    node->GetOrAdd<ClipArea>();
    node->GetOrAdd<FadingEdges>().content = &Content();
}

void ScrollView::OnDisabled() {
    isDragged = false;
    StopMovement();
}

Node& ScrollView::Content() {
    if (!content) {
        content = Node::Create("Content", node.Get());
        content->Stretch();
    }
    return *content;
}

void ScrollView::SetContentPosition(Vec2 position) {
    StopMovement();
    Place(position);
}

Vec2 ScrollView::NormalizedPosition() {
    const Rect window = node->LocalRect(), inside = node->BoundsOf(Content());
    const auto share = [](float hidden, float whole) { return whole > 0 ? hidden / whole : 0; };
    return {share(window.x - inside.x, inside.width - window.width),
            share(window.y - inside.y, inside.height - window.height)};
}

void ScrollView::SetNormalizedPosition(Vec2 value) {
    const Rect window = node->LocalRect(), inside = node->BoundsOf(Content());
    const Vec2 hidden = inside.Size() - window.Size();
    if (hidden.x < 0) value.x = 0; // content smaller than the window begins where that begins
    if (hidden.y < 0) value.y = 1;
    SetContentPosition(ContentPosition() + Along(window.Position() - inside.Position() - hidden * value));
}

void ScrollView::StopMovement() {
    running.Stop();
    velocity = {};
}

Vec2 ScrollView::PastItsEnd(Vec2 position) {
    if (isEndless) return {};
    const Rect window = node->LocalRect(), now = node->BoundsOf(Content());
    const Vec2 low = now.Position() + position - ContentPosition(), high = low + now.Size();
    return Along({DistanceFromBounds(low.x, high.x, window.x, window.Right(), false),
                  DistanceFromBounds(low.y, high.y, window.y, window.Top(), true)});
}

void ScrollView::Place(Vec2 position) {
    placedAt = position;
    if (ContentPosition() == position) return;
    Content().SetAnchoredPosition(position);
    scrolled();
}

void ScrollView::OnDragStart(PointerEvent& event) {
    const Vec2 dragged = event.position - event.pressPosition;
    if (horizontal != vertical &&
        std::abs(horizontal ? dragged.y : dragged.x) > std::abs(horizontal ? dragged.x : dragged.y) &&
        PassDragOn(event, *node))
        return; // moves across the scroll direction, as on a horizontal strip in a vertical list
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    if (isDragged || !finger) return;
    StopMovement();
    isDragged = true;
    pointer = event.pointer;
    fingerAt = *finger;
    pulledTo = placedAt = ContentPosition();
    samples = {{MainLoop::Get().FrameTime(), pulledTo}};
    dragStarted();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!isDragged || event.pointer != pointer) return;
    const auto finger = Engine::Get().ScreenToLocal(event.position, *node);
    if (!finger) return;
    if (ContentPosition() != placedAt) pulledTo = ContentPosition();
    pulledTo += Along(*finger - fingerAt);
    fingerAt = *finger;
    const Vec2 past = PastItsEnd(pulledTo), size = node->Size();
    Place(pulledTo - past + Vec2{Stretched(past.x, size.x), Stretched(past.y, size.y)});

    const Seconds now = MainLoop::Get().FrameTime();
    samples.push_back({now, pulledTo});
    while (samples.size() > 2 && samples[1].time < now - memory) samples.erase(samples.begin());
    const double time = std::max(1. / 120, (now - samples.front().time).count());
    velocity = (pulledTo - samples.front().position) / float(time);
}

void ScrollView::OnDragEnd(PointerEvent& event) {
    if (!isDragged || event.pointer != pointer) return;
    isDragged = false;
    if (MainLoop::Get().FrameTime() - samples.back().time > memory) velocity = {};
    RunOn();
    dragEnded();
}

bool ScrollView::OnWheel(Vec2, float notches) {
    if (!vertical || isDragged) return false;
    const Vec2 to = ContentPosition() - Vec2{0, notches * perNotch};
    SetContentPosition(to - PastItsEnd(to));
    return true;
}

void ScrollView::RunOn() {
    const Vec2 from = ContentPosition(), past = PastItsEnd(from);
    const float speed = velocity.Length();
    Vec2 to = from - past;
    Seconds time = comeBackTime;
    if (past == Vec2()) {
        to = from + velocity * float(runOnTime.count() / 3); // the curve below begins with three times its mean speed
        to -= PastItsEnd(to);
        time = speed > 0 ? Seconds((to - from).Length() * 3 / speed) : Seconds(0);
    }
    if (to == from) return velocity = {}, void();

    const auto move = [this](Vec2 position) {
        const bool isTouched = std::ranges::any_of(Input::Get().Touches(), [this](const Touch& touch) {
            const auto* event = Input::Get().LastEvent(touch.pointer);
            return touch.phase == Touch::Began && event->under && event->under->IsWithin(*node);
        });
        if (isTouched || ContentPosition() != placedAt) return StopMovement();
        if (position == placedAt) return;
        const double frame = MainLoop::Get().FrameDelta().count();
        if (frame > 0) velocity = (position - placedAt) / float(frame);
        Place(position);
    };
    running = TweenValue(*this, [this] { return ContentPosition(); }, move, to, {time, Ease::OutCubic});
    running.OnComplete([this] { velocity = {}; });
}

} // namespace platform
